#pragma once

#include <cstdint>
#include <vector>

inline namespace Engine {

// Widths and shapes of letters, for all six languages. Lengths are multiples of the font size unless they are called pixels.
namespace Font {

constexpr float kAscent = 1.0f, kDescent = 0.3f;  // height of a line above and below its baseline

// The index of the first font that has the letter, 0 if none has it. The other functions take it as `face`.
int FaceFor(std::uint32_t letter);
float Advance(int face, std::uint32_t letter, bool bold);
float Kerning(int face, std::uint32_t left, std::uint32_t right);

struct Glyph {
    int width = 0, height = 0, left = 0, top = 0;  // pixels; left and top from the pen on the baseline, y down
    std::vector<std::uint8_t> cover;               // the opacity of each pixel
};
// `phase` moves the letter right by quarters of a pixel, `grow` adds pixels on all sides. Valid until the next call.
const Glyph& Shape(int face, std::uint32_t letter, bool bold, float pixels, int phase, float grow);

}  // namespace Font

}  // namespace Engine
