#include "engine/draw/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <unordered_map>

#include "base/Log.h"
#include "base/Paths.h"

inline namespace Engine {

namespace Font {
namespace {

constexpr const char* kFiles[] = {
    "/fonts/NotoSans-Bold.ttf",             // Latin and Cyrillic
    "/fonts/Mplus1-ExtraBold.otf",          // Japanese
    "/fonts/NotoSansSymbols2-Regular.ttf",  // signs that players put into their names
};
constexpr float kBolder = 0.035f;  // how much <b> thickens the letters
constexpr std::size_t kCacheBytes = 12u << 20;

struct Face {
    FT_Face face = nullptr;
    bool tried = false;
};

struct Key {
    std::uint32_t letter, size;
    std::uint16_t grow;
    std::uint8_t face, phase;
    bool bold;
    bool operator==(const Key&) const = default;
};
struct KeyHash {
    std::size_t operator()(const Key& k) const {
        std::uint64_t mixed =
            (std::uint64_t(k.letter) << 32 | k.size) ^ (std::uint64_t(k.grow) << 44 | std::uint64_t(k.face) << 20 |
                                                        std::uint64_t(k.phase) << 24 | std::uint64_t(k.bold) << 28);
        return std::size_t(mixed * 0x9e3779b97f4a7c15u >> 17);
    }
};

struct Library {
    FT_Library library = nullptr;
    FT_Stroker stroker = nullptr;
    std::array<Face, std::size(kFiles)> faces;
    std::unordered_map<std::uint32_t, std::uint8_t> faceOf;
    std::unordered_map<std::uint64_t, float> advances;
    std::unordered_map<Key, Glyph, KeyHash> glyphs;
    std::size_t bytes = 0;

    Library() {
        if (FT_Init_FreeType(&library)) LogLine(LogLevel::Error, "The font library does not start; no text will show");
        if (library) FT_Stroker_New(library, &stroker);
    }
    FT_Face Get(int index) {
        Face& one = faces[std::size_t(index)];
        if (!one.tried) {
            one.tried = true;
            const std::string file = ContentFolder(kFiles[index]);
            if (!library || FT_New_Face(library, file.c_str(), 0, &one.face)) {
                one.face = nullptr;
                LogLine(LogLevel::Error, "The font " + file + " cannot be read; some letters will be missing");
            }
        }
        return one.face;
    }
};
Library& The() {
    static Library library;
    return library;
}

}  // namespace

int FaceFor(std::uint32_t letter) {
    Library& all = The();
    if (auto known = all.faceOf.find(letter); known != all.faceOf.end()) return known->second;
    int found = 0;
    for (int i = 0; i < int(std::size(kFiles)); ++i)
        if (FT_Face face = all.Get(i); face && FT_Get_Char_Index(face, letter)) {
            found = i;
            break;
        }
    all.faceOf[letter] = std::uint8_t(found);
    return found;
}

float Advance(int index, std::uint32_t letter, bool bold) {
    Library& all = The();
    std::uint64_t key = std::uint64_t(index) << 32 | letter;
    auto known = all.advances.find(key);
    if (known == all.advances.end()) {
        float advance = 0;
        FT_Face face = all.Get(index);
        if (face && !FT_Load_Char(face, letter, FT_LOAD_NO_SCALE))
            advance = float(face->glyph->metrics.horiAdvance) / float(face->units_per_EM);
        known = all.advances.emplace(key, advance).first;
    }
    return known->second + (bold ? kBolder : 0);
}

float Kerning(int index, std::uint32_t left, std::uint32_t right) {
    FT_Face face = The().Get(index);
    FT_Vector gap{};
    if (!face || !FT_HAS_KERNING(face)) return 0;
    FT_Get_Kerning(face, FT_Get_Char_Index(face, left), FT_Get_Char_Index(face, right), FT_KERNING_UNSCALED, &gap);
    return float(gap.x) / float(face->units_per_EM);
}

const Glyph& Shape(int index, std::uint32_t letter, bool bold, float pixels, int phase, float grow) {
    constexpr float kLargest = 1000;
    pixels = std::min(pixels, kLargest), grow = std::min(grow, kLargest / 4);
    Library& all = The();
    Key key{letter,
            std::uint32_t(std::lround(pixels * 64)),
            std::uint16_t(std::lround(grow * 64)),
            std::uint8_t(index),
            std::uint8_t(phase),
            bold};
    if (auto known = all.glyphs.find(key); known != all.glyphs.end()) return known->second;
    if (all.bytes > kCacheBytes) all.glyphs.clear(), all.bytes = 0;
    Glyph& made = all.glyphs[key];
    all.bytes += sizeof made + 64;
    FT_Face face = all.Get(index);
    if (!face || FT_Set_Char_Size(face, 0, FT_F26Dot6(key.size), 72, 72) ||
        FT_Load_Char(face, letter, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP))
        return made;
    if (face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return made;
    if (bold) FT_Outline_Embolden(&face->glyph->outline, FT_Pos(kBolder * pixels * 64));
    FT_Outline_Translate(&face->glyph->outline, phase * 16, 0);
    FT_Glyph glyph;
    if (FT_Get_Glyph(face->glyph, &glyph)) return made;
    if (key.grow > 0) {
        FT_Stroker_Set(all.stroker, key.grow, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&glyph, all.stroker, false, true);
    }
    if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
        auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        made.width = int(drawn->bitmap.width), made.height = int(drawn->bitmap.rows);
        made.left = drawn->left, made.top = -drawn->top;
        for (int y = 0; y < made.height; ++y) {
            const unsigned char* row = drawn->bitmap.buffer + std::ptrdiff_t(y) * drawn->bitmap.pitch;
            made.cover.insert(made.cover.end(), row, row + made.width);
        }
        all.bytes += made.cover.size();
    }
    FT_Done_Glyph(glyph);
    return made;
}

}  // namespace Font

}  // namespace Engine
