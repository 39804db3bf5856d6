#pragma once

#include <memory>
#include <string_view>

#include "engine/draw/Picture.h"

inline namespace Engine {

class Pack;

// The pixels of a sprite: somebody's, or packed ones, which are unpacked onto the shelf where they are drawn.
class StoredPixels {
 public:
    int width = 0, height = 0;

    StoredPixels() = default;
    StoredPixels(Pixels pixels) : width(pixels.width), height(pixels.height), _pixels(pixels) {}
    StoredPixels(std::shared_ptr<const Pack> pack, std::string_view strips, int width, int height);

    // The whole picture, of which only the rows from `first` up to `end` may be read, until the next picture is asked for.
    Pixels Rows(int first, int end) const;
    Pixels All() const { return Rows(0, height); }

 private:
    struct Packed;
    Pixels _pixels;
    std::shared_ptr<Packed> _packed;
};

}  // namespace Engine
