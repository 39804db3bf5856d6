#pragma once

#include <string_view>

#include "engine/Object.h"
#include "engine/draw/Renderer.h"

// The pieces that signs above buildings are made of. Places count in sprite pixels; a higher order lies above.
namespace BubbleParts {

SpriteRenderer* Sprite(Object& parent, std::string_view id, Vec2 at, float scale, int order);
WorldText* Text(Object& parent, Vec2 at, float size, int order);

}  // namespace BubbleParts
