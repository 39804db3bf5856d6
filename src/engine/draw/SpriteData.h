#pragma once

#include "engine/draw/Sprite.h"

// What a Sprite points at. Only the drawing files include this.
struct SpriteData {
    std::string id;
    int width = 0, height = 0;  // of the whole picture
    PixelRect kept;             // the part that has pixels
    Pixels pixels;              // of that part
    bool opaque = false;        // fills its whole rectangle
    Vec2 front;
    Sprite::Edges border;
    std::vector<std::vector<Vec2>> outline;
    Picture own;           // of sprites that are not in the pack
    unsigned version = 0;  // of the pixels: see NewVersion
};

// Tells how many pixels of the pack have just been copied in another size. They are not needed again soon, so from time to time all
// that was read leaves the program's memory; the system keeps it at hand as long as there is room.
void PackWasRead(float pixels);
