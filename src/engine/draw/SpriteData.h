#pragma once

#include "engine/draw/Sprite.h"
#include "engine/draw/StoredPixels.h"

inline namespace Engine {

// The data behind a Sprite. Only for the files that draw.
struct SpriteData {
    std::string id;
    int width = 0, height = 0;  // of the whole picture
    PixelRect kept;             // the part that is stored, without transparent borders
    StoredPixels pixels;        // of that part
    bool opaque = false;        // has no transparent pixel in the whole picture
    Vec2 front;
    Sprite::Edges border;
    std::vector<std::vector<Vec2>> outline;
    Picture own;           // the pixels of a sprite made by Sprites::Add
    unsigned version = 0;  // of the pixels: see NewVersion
};

}  // namespace Engine
