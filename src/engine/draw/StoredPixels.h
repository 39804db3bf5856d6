#pragma once

#include <string>

#include "base/Vector.h"
#include "engine/draw/Picture.h"

// The pixels of a sprite: in memory, or in the pack's file. From there the rows that are needed come into memory that is used
// again and again; to map the file and touch its pages would take several times as long, and keep them.
class StoredPixels {
 public:
    int width = 0, height = 0;

    StoredPixels() = default;
    StoredPixels(Pixels pixels) : width(pixels.width), height(pixels.height), _pixels(pixels) {}
    StoredPixels(std::int64_t at, int width, int height) : width(width), height(height), _at(at) {}

    // How many pixels the pack's file has; 0 when it cannot be read.
    static std::int64_t OpenPack(const std::string& file);

    // It will be drawn soon: when it is large, it begins to come from the disk now.
    void Expect() const;
    bool InMemory() const { return _at < 0; }

    // The whole picture, of which only the rows from `first` up to `end` may be read, until the next call.
    Pixels Rows(int first, int end) const;
    Pixels All() const { return Rows(0, height); }

 private:
    Pixels _pixels;
    std::int64_t _at = -1;  // of the first pixel in the pack
};
