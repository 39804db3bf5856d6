#pragma once

#include "engine/draw/Sprite.h"
#include "engine/draw/StoredPixels.h"

inline namespace Engine {

// What a Sprite points at. Only the drawing files include this.
struct SpriteData {
    std::string id;
    int width = 0, height = 0;  // of the whole picture
    PixelRect kept;             // the part that has pixels
    StoredPixels pixels;        // of that part
    bool opaque = false;        // fills its whole rectangle
    Vec2 front;
    Sprite::Edges border;
    std::vector<std::vector<Vec2>> outline;
    Picture own;           // of sprites that are not in the pack
    unsigned version = 0;  // of the pixels: see NewVersion
};

}  // namespace Engine
