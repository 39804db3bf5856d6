#pragma once

#include "base/Vector.h"
#include "engine/draw/StoredPixels.h"

inline namespace Engine {

// The inner loops of all drawing. They write only inside `clip`, which must lie within the target.

// How colours are changed while they are drawn: a factor for each channel (256 keeps it), and how grey they get (0 to 256).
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
// `toSource` converts the middle of a target pixel to a place in the source, both with y down.
void BlitTurned(Picture& to, const PixelRect& clip, Pixels from, const Affine& toSource, const Shade& shade);
void FillRect(Picture& to, const PixelRect& clip, std::uint32_t pixel);
// Draws one colour through a mask, which has an opacity of 0 to 255 for each pixel.
void BlitMask(Picture& to, const PixelRect& clip, const std::uint8_t* mask, int width, int height, int x, int y,
              std::uint32_t pixel);

// Scales `part` of the source (in its pixels) to the rectangle `over` of the target, and writes what lies in `clip`. Shrinking
// averages source pixels, enlarging interpolates between them. The result replaces what was there, without blending.
void Resample(const StoredPixels& from, Rect part, Picture& to, const PixelRect& over, const PixelRect& clip);
// Updates a scaled copy of a picture after a part of the picture has changed. Returns the rectangle that it wrote.
PixelRect Stretch(const Pixels& from, const PixelRect& changed, Picture& to);
// Restores the contrast that edges lose by enlarging: increases each pixel's difference from its neighbours by this share.
void Sharpen(Picture& picture, float share);

}  // namespace Engine
