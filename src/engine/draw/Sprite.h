#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Vector.h"

inline namespace Engine {

class Picture;
struct SpriteData;

// Refers to a picture by its id ("map/barn"). Cheap to copy and to compare. A default one is empty.
class Sprite {
 public:
    Sprite() = default;
    explicit Sprite(const SpriteData* data) : _data(data) {}

    explicit operator bool() const { return _data; }
    const std::string& Id() const;
    Vec2 Size() const;   // in pixels, including transparent borders, which the pack doesn't store
    Vec2 Front() const;  // the pixel that is drawn at the object's place, from the lower left; the middle by default
    struct Edges {
        float left = 0, top = 0, right = 0, bottom = 0;
        friend bool operator==(const Edges&, const Edges&) = default;
    };
    Edges Border() const;  // in pixels; this border isn't stretched with the rest
    // The outline by which it is touched on the map: polygons in pixels from the front pixel, y up.
    const std::vector<std::vector<Vec2>>& Outline() const;

    const SpriteData* Data() const { return _data; }
    friend bool operator==(Sprite, Sprite) = default;

 private:
    const SpriteData* _data = nullptr;
};

class Sprites {
 public:
    // Adds the packed sprites of a folder, as OpenPack does. The game's own are in the folder "sprites" of the build folder.
    static void Open(const std::string& folder);
    // Adds the sprites of a pack. They replace those of the same id, also in existing Sprites. False when it can't be read.
    static bool OpenPack(const std::string& file);
    // For an unknown id it logs one warning and returns a placeholder that is easy to see. An empty id gives the empty sprite.
    static Sprite Get(std::string_view id);
    static bool Has(std::string_view id);
    // All ids that begin with the prefix, in alphabetical order.
    static std::vector<std::string> List(std::string_view prefix);
    // Adds a sprite at runtime. It replaces one of the same id, also in existing Sprites.
    static Sprite Add(std::string_view id, Picture picture, Vec2 front = {-1, -1}, Sprite::Edges border = {});
    static void Clear();  // between tests
};

}  // namespace Engine
