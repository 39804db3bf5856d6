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
    bool radial = false;         // cut to the share `amount` of a turn
    bool counter = false;        // against the clock
    bool smooth = false;         // may stand between two pixels
    bool rare = false;           // seldom drawn anew, like the world
    const void* what = nullptr;  // SpriteData, TextLayout::Inside or KeptPicture
    unsigned version = 0;        // of its pixels
    Affine place;                // from the unit square (top left to lower right) to pixels; of a text from its box
    Rect part{0, 0, 1, 1};       // in shares of the whole picture, y down
    Shade shade;
    std::uint32_t pixel = 0;  // of a fill
    float amount = 1;
    PixelRect clip;  // where it may draw: the clip and its own box

    friend bool operator==(const DrawCommand&, const DrawCommand&) = default;
};

// Draws what lies in `clip`. The command's pixel (originX, originY) is the target's (0, 0).
void PaintCommand(const DrawCommand& command, Picture& to, const PixelRect& clip, int originX = 0, int originY = 0);

// What a Painter noted in one go.
class DrawList {
 public:
    std::vector<DrawCommand> commands;
    std::vector<std::shared_ptr<KeptPicture>> kept;  // alive as long as the list

    void Clear();
    void Paint(Picture& to, const PixelRect& clip) const;
    // The rectangles in which this list draws other pixels than the one before.
    void Changes(const DrawList& before, std::vector<PixelRect>& changed) const;
};

// Letters into pixels; `place` leads from the box of the text (y up) to pixels (y down).
PixelRect BoxOf(const Affine& place, Rect rect);  // the smallest box of whole pixels around a placed rectangle
void PaintText(const TextLayout::Inside& text, Picture& to, const PixelRect& clip, const Affine& place, const Shade& shade);
Rect TextBounds(const TextLayout::Inside& text);       // all its letters with outline and shadow, from the box's lower left
unsigned TextVersion(const TextLayout::Inside& text);  // no two different looks share one

}  // namespace Engine
