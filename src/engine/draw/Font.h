#pragma once

#include <cstdint>
#include <vector>

inline namespace Engine {

// The letters of all six languages. Lengths are shares of the letter size unless they are called pixels.
namespace Font {

constexpr float kAscent = 1.0f, kDescent = 0.3f;  // room of a line above and below its base line

// What a letter is drawn with; the first font that has it.
int FaceFor(std::uint32_t letter);
float Advance(int face, std::uint32_t letter, bool bold);
float Kerning(int face, std::uint32_t left, std::uint32_t right);

struct Glyph {
    int width = 0, height = 0, left = 0, top = 0;  // pixels from the pen on the base line, y down
    std::vector<std::uint8_t> cover;
};
// `phase` in quarters of a pixel to the right; `grow` is added all around, in pixels. Valid until the next call.
const Glyph& Shape(int face, std::uint32_t letter, bool bold, float pixels, int phase, float grow);

}  // namespace Font

}  // namespace Engine
