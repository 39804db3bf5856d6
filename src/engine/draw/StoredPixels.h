#pragma once

#include <memory>
#include <string_view>

#include "engine/draw/Picture.h"

inline namespace Engine {

class Pack;

// The pixels of a sprite: a view of existing ones, or compressed ones of a pack. Of these, only the strips that are drawn are
// unpacked, into the PixelCache.
class StoredPixels {
 public:
    int width = 0, height = 0;

    StoredPixels() = default;
    StoredPixels(Pixels pixels) : width(pixels.width), height(pixels.height), _pixels(pixels) {}
    StoredPixels(std::shared_ptr<const Pack> pack, std::string_view strips, int width, int height);

    // Returns the whole picture, but only its rows from `first` up to, not including, `end` have their pixels. The result is
    // valid until other pixels are requested.
    Pixels Rows(int first, int end) const;
    Pixels All() const { return Rows(0, height); }

 private:
    struct Packed;
    Pixels _pixels;
    std::shared_ptr<Packed> _packed;
};

}  // namespace Engine
