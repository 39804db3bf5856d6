#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Fields.h"

// The packed sprites: raw pixels one after another in one file, of which StoredPixels reads what is shown and nothing else, and
// an index beside it. Written by tools/content/Pack.cpp, read by Sprites::Open.
struct PackedSprite {
    std::string Id;
    std::int64_t At = 0;                      // of its first pixel in the file, in pixels
    int Width = 0, Height = 0;                // of the whole picture
    std::vector<int> Kept;                    // x, y, width, height of the part that has pixels, y down
    bool Opaque = false;                      // no pixel of it lets anything through
    std::vector<float> Front;                 // as in Sprite::Front
    std::vector<float> Border;                // left, top, right, bottom
    std::vector<std::vector<float>> Outline;  // polygons, x and y in turn, as in Sprite::Outline
    std::int64_t Stamp = 0;                   // of the files it was made from

    friend void Describe(auto& f, PackedSprite& s) {
        f("id", s.Id)("at", s.At)("width", s.Width)("height", s.Height)("kept", s.Kept)("opaque", s.Opaque)("front", s.Front)(
            "border", s.Border)("outline", s.Outline)("stamp", s.Stamp);
    }
};

struct PackIndex {
    static constexpr int kVersion = 1;
    static constexpr const char* kName = "/index.json";

    int Version = 0;
    std::string Pixels;     // the file's name; a new one whenever old pixels are thrown out
    std::int64_t Used = 0;  // pixels written to it
    std::vector<PackedSprite> Sprites;

    friend void Describe(auto& f, PackIndex& p) {
        f("version", p.Version)("pixels", p.Pixels)("used", p.Used)("sprites", p.Sprites);
    }
};
