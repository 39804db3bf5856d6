#pragma once

#include <memory>
#include <vector>

#include "engine/draw/Blit.h"
#include "engine/draw/Painter.h"
#include "engine/draw/SpriteData.h"
#include "engine/draw/TextLayout.h"

inline namespace Engine {

// One thing to draw, with y down. Two that are equal draw the same pixels.
struct DrawCommand {
    enum class Kind : std::uint8_t { Sprite, Fill, Text, Kept } kind = Kind::Sprite;
    bool radial = false;         // draws only a sector of `amount` turns, from the top
    bool counter = false;        // the sector runs counterclockwise
    bool smooth = false;         // may be drawn at fractions of a pixel
    bool rare = false;           // seldom drawn again, like things on the map
    const void* what = nullptr;  // SpriteData, TextLayout::Data or KeptPicture
    unsigned version = 0;        // of the pixels of `what`: see NewVersion
    Affine place;                // converts the unit square (top left to lower right), or the box of a text, to pixels
    Rect part{0, 0, 1, 1};       // in shares of the whole picture, y down
    Shade shade;
    std::uint32_t pixel = 0;  // the colour of a Fill
    float amount = 1;
    PixelRect clip;  // the only pixels that it may change

    friend bool operator==(const DrawCommand&, const DrawCommand&) = default;
};

// Draws the part that lies in `clip`. The command's pixel (originX, originY) is the target's (0, 0).
void PaintCommand(const DrawCommand& command, Picture& to, const PixelRect& clip, int originX = 0, int originY = 0);

// The commands that a Painter has recorded.
class DrawList {
 public:
    std::vector<DrawCommand> commands;
    std::vector<std::shared_ptr<KeptPicture>> kept;  // keeps the pictures alive that the commands draw

    void Clear();
    void Paint(Picture& to, const PixelRect& clip) const;
    // Adds the rectangles in which this list draws something else than the list `before`.
    void Changes(const DrawList& before, std::vector<PixelRect>& changed) const;
};

PixelRect BoxOf(const Affine& place, Rect rect);  // the smallest box of whole pixels around a placed rectangle
// Draws a text. `place` converts its box (y up) to pixels (y down).
void PaintText(const TextLayout::Data& text, Picture& to, const PixelRect& clip, const Affine& place, const Shade& shade);
Rect TextBounds(const TextLayout::Data& text);       // around all letters with outline and shadow, from the box's lower left
unsigned TextVersion(const TextLayout::Data& text);  // a new number after each change of its look

}  // namespace Engine
