#pragma once

#include "base/Vector.h"
#include "engine/draw/StoredPixels.h"

inline namespace Engine {

// The inner loops of all drawing. Every rectangle is cut to `clip`, which lies within the target.

// What happens to the colours on their way: a factor each (0 to 256) and how grey they get (0 to 256).
struct Shade {
    int red = 256, green = 256, blue = 256, alpha = 256, grey = 0;

    static Shade Of(const Color& tint, float grey);
    bool Plain() const { return red == 256 && green == 256 && blue == 256 && alpha == 256 && grey == 0; }
    bool Invisible() const { return alpha == 0; }
    std::uint32_t operator()(std::uint32_t pixel) const;
    friend bool operator==(const Shade&, const Shade&) = default;
};

std::uint32_t PixelOf(const Color& color);  // premultiplied

void Blit(Picture& to, const PixelRect& clip, Pixels from, int x, int y, const Shade& shade);
// `toSource` leads from the middle of a target pixel to a place in the source, both with y down.
void BlitTurned(Picture& to, const PixelRect& clip, Pixels from, const Affine& toSource, const Shade& shade);
void FillRect(Picture& to, const PixelRect& clip, std::uint32_t pixel);
// A cover of 0 to 255 a pixel, in one colour.
void BlitMask(Picture& to, const PixelRect& clip, const std::uint8_t* mask, int width, int height, int x, int y,
              std::uint32_t pixel);

// Stretches `part` of the source (in its pixels) over the rectangle `over` of the target and writes what lies in `clip`. Smaller
// pictures average what falls together; wider ones mix neighbours. The result replaces what was there.
void Resample(const StoredPixels& from, Rect part, Picture& to, const PixelRect& over, const PixelRect& clip);
// Copies the part of a picture that changed into a larger one of the same shape. Returns the rectangle that it wrote.
PixelRect Stretch(const Pixels& from, const PixelRect& changed, Picture& to);
// Gives edges back the contrast that enlarging took: each pixel moves away from the mean of its neighbours by this share.
void Sharpen(Picture& picture, float share);

}  // namespace Engine
