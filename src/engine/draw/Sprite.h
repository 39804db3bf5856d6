#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Vector.h"

inline namespace Engine {

class Picture;
struct SpriteData;

// A picture by its id ("map/barn"). Cheap to copy and to compare; empty until it is given one.
class Sprite {
 public:
    Sprite() = default;
    explicit Sprite(const SpriteData* data) : _data(data) {}

    explicit operator bool() const { return _data; }
    const std::string& Id() const;
    Vec2 Size() const;   // in pixels, borders that were trimmed for the pack included
    Vec2 Front() const;  // the pixel that stands on the object's place, from the lower left; the middle when none is given
    struct Edges {
        float left = 0, top = 0, right = 0, bottom = 0;
        friend bool operator==(const Edges&, const Edges&) = default;
    };
    Edges Border() const;  // of the nine-part stretch, in pixels
    // The outline that a finger touches: polygons in pixels from the front pixel, y up.
    const std::vector<std::vector<Vec2>>& Outline() const;

    const SpriteData* Data() const { return _data; }
    friend bool operator==(Sprite, Sprite) = default;

 private:
    const SpriteData* _data = nullptr;
};

class Sprites {
 public:
    // The folder of the packed sprites, "sprites" in the build folder. Called once at the start.
    static void Open(const std::string& folder);
    // Sprites that came later; they replace those of the same id for everybody who holds them. False when it can't be read.
    static bool OpenPack(const std::string& file);
    // An unknown id is warned of once and gives a visible stand-in. An empty id gives the empty sprite.
    static Sprite Get(std::string_view id);
    static bool Has(std::string_view id);
    // All ids that begin so, in alphabetical order.
    static std::vector<std::string> List(std::string_view prefix);
    // A sprite made while the game runs, or by a test. It replaces one of the same id for everybody who holds it.
    static Sprite Add(std::string_view id, Picture picture, Vec2 front = {-1, -1}, Sprite::Edges border = {});
    static void Clear();  // between tests
};

}  // namespace Engine
