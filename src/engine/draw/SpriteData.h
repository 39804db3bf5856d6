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

// Called before `area` of a sprite's part that covers `cover` is copied in another size. Brings it from the pack into the program's
// memory at once, which is far cheaper than page by page. It is not needed again soon, so from time to time all that was read leaves
// again; the system keeps it at hand as long as there is room.
void PackWillBeRead(Pixels from, const Rect& part, const PixelRect& cover, const PixelRect& area);
