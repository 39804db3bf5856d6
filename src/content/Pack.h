#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "content/MappedFile.h"

inline namespace Engine {

// A sprite in the pack. Its pixels are packed in strips, so that of a large one only what is seen has to be unpacked.
struct PackedSprite {
    std::string Id;
    std::int64_t At = 0, Size = 0;            // of its strips, in bytes
    int Width = 0, Height = 0;                // of the whole picture
    std::vector<int> Kept;                    // x, y, width, height of the part that has pixels, y down
    bool Opaque = false;                      // no pixel of it lets anything through
    std::vector<float> Front;                 // as in Sprite::Front
    std::vector<float> Border;                // left, top, right, bottom
    std::vector<std::vector<float>> Outline;  // polygons, x and y in turn, as in Sprite::Outline
    std::int64_t Stamp = 0;                   // of the files it was made from
    std::string Sum;                          // SHA-256 of what it looks like, however it is packed

    friend void Describe(auto& f, PackedSprite& s) {
        f("id", s.Id)("at", s.At)("size", s.Size)("width", s.Width)("height", s.Height)("kept", s.Kept)("opaque", s.Opaque)(
            "front", s.Front)("border", s.Border)("outline", s.Outline)("stamp", s.Stamp)("sum", s.Sum);
    }
};

// Whoever draws or touches sprites relies on this, wherever they come from: a size that a picture may have, its border within it,
// and nothing far away.
bool CanBeDrawn(const PackedSprite& sprite);

struct PackIndex {
    static constexpr int kVersion = 4;

    int Version = 0;
    std::vector<PackedSprite> Sprites;

    friend void Describe(auto& f, PackIndex& p) { f("version", p.Version)("sprites", p.Sprites); }
};

// Rows of a strip: some 256 KB of pixels.
constexpr int StripRows(int width) { return width < 65536 ? 65536 / width : 1; }

// Sprites in one file: eight bytes with the length of the index, the index, and the strips. Mapped, so that nothing of it is read
// before it is needed. tools/content/Pack.cpp writes all of the game into one; what arrives later comes in one each.
class Pack {
 public:
    static constexpr const char* kName = "/sprites.pack";

    // Null when there is none, or none of this version. Sprites that cannot be drawn are left out.
    static std::shared_ptr<const Pack> Open(const std::string& file);
    // What stands before the strips.
    static std::string Head(const PackIndex& index);

    PackIndex Index;
    std::string_view StripsOf(const PackedSprite& sprite) const;  // empty when the file lacks them
    // Unpacks it, which takes its time. Empty when it is damaged.
    std::string SumOf(const PackedSprite& sprite) const;

 private:
    explicit Pack(const std::string& file);

    MappedFile _file;
    std::string_view _strips;
};

// The sum of a sprite with these pixels in its kept part.
std::string SumOf(PackedSprite sprite, std::string_view pixels);

}  // namespace Engine
