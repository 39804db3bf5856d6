#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "content/MappedFile.h"

inline namespace Engine {

// A sprite in a pack. Its pixels are compressed in strips, so that only the visible part of a large sprite has to be
// decompressed.
struct PackedSprite {
    std::string Id;
    std::int64_t At = 0, Size = 0;            // where its strips are in the pack, in bytes
    int Width = 0, Height = 0;                // of the whole picture
    std::vector<int> Kept;                    // x, y, width, height of the part that has pixels, y down
    bool Opaque = false;                      // no pixel is transparent
    std::vector<float> Front;                 // as in Sprite::Front
    std::vector<float> Border;                // left, top, right, bottom
    std::vector<std::vector<float>> Outline;  // polygons, x and y in turn, as in Sprite::Outline
    std::int64_t Stamp = 0;                   // changes when one of its source files is changed
    std::string Sum;                          // SHA-256 of its pixels and properties, not of the compressed strips

    friend void Describe(auto& f, PackedSprite& s) {
        f("id", s.Id)("at", s.At)("size", s.Size)("width", s.Width)("height", s.Height)("kept", s.Kept)("opaque", s.Opaque)(
            "front", s.Front)("border", s.Border)("outline", s.Outline)("stamp", s.Stamp)("sum", s.Sum);
    }
};

// Whether the sprite can be drawn safely, even if it was downloaded: it has a possible size, its border fits in, and no point
// is far away.
bool CanBeDrawn(const PackedSprite& sprite);

struct PackIndex {
    static constexpr int kVersion = 4;

    int Version = 0;
    std::vector<PackedSprite> Sprites;

    friend void Describe(auto& f, PackIndex& p) { f("version", p.Version)("sprites", p.Sprites); }
};

// The number of rows in a strip, for about 256 KB of pixels.
constexpr int StripRows(int width) { return width < 65536 ? 65536 / width : 1; }

// A file with sprites: eight bytes with the length of the index, the index, and the strips. It is memory-mapped, so that only
// the parts that are used are read. tools/content/Pack.cpp writes all sprites of the game into one pack. Each sprite that is
// downloaded later is a pack of its own.
class Pack {
 public:
    static constexpr const char* kName = "/sprites.pack";

    // Null if there is no such file, or it has another version. Sprites that cannot be drawn are left out.
    static std::shared_ptr<const Pack> Open(const std::string& file);
    // The part of a pack before the strips.
    static std::string Head(const PackIndex& index);

    PackIndex Index;
    std::string_view StripsOf(const PackedSprite& sprite) const;  // empty when the file lacks them
    // Calculates the sprite's Sum from its pixels. Slow, because it decompresses them. Empty if they are damaged.
    std::string SumOf(const PackedSprite& sprite) const;

 private:
    explicit Pack(const std::string& file);

    MappedFile _file;
    std::string_view _strips;
};

// The Sum of a sprite with these pixels in its part Kept.
std::string SumOf(PackedSprite sprite, std::string_view pixels);

}  // namespace Engine
