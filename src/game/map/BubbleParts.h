#pragma once

#include <string_view>

#include "engine/Object.h"
#include "engine/draw/Renderer.h"

// The pieces that signs above buildings are made of. Places count in sprite pixels; a higher order lies above.
namespace BubbleParts {

SpriteRenderer* Sprite(Object& parent, std::string_view id, Vec2 at, float scale, int order);
WorldText* Text(Object& parent, Vec2 at, float size, int order);
// How far a text has to move so that all of it stays readable on the screen, also while it rises by `rise`. `half` is half its
// size. All in world units.
Vec2 IntoView(Vec2 at, Vec2 half, float rise = 0);

}  // namespace BubbleParts
