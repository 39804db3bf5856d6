#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <utility>

#include "engine/draw/Pixels.h"

inline namespace Engine {

// An image that can be drawn on. Its pixels have the same form as those of Pixels.
class Picture {
 public:
    Picture() = default;
    Picture(int width, int height) { Resize(width, height); }  // pixels are undefined: clearing them is slow
    Picture(Picture&& other) noexcept { Swap(other); }
    Picture(const Picture& other) : Picture(other._width, other._height) { std::copy_n(other.Row(0), Count(), Row(0)); }
    Picture& operator=(Picture other) noexcept { return Swap(other), *this; }
    // A picture that draws into existing pixels. It doesn't own them, so they must outlive it.
    static Picture ViewOf(std::uint32_t* pixels, int width, int height);

    // The pixels are undefined afterwards when the size changed.
    void Resize(int width, int height);
    void Clear(std::uint32_t pixel = 0) { std::fill_n(Row(0), Count(), pixel); }
    int Width() const { return _width; }
    int Height() const { return _height; }
    PixelRect Area() const { return {0, 0, _width, _height}; }
    std::uint32_t* Row(int y) { return _pixels + std::ptrdiff_t(y) * _width; }
    const std::uint32_t* Row(int y) const { return _pixels + std::ptrdiff_t(y) * _width; }
    std::uint32_t At(int x, int y) const { return Row(y)[x]; }
    operator Pixels() const { return {_pixels, _width, _height, _width}; }

    // False when the file is missing or no picture; the reason is logged.
    bool LoadPng(const std::string& path);
    bool SavePng(const std::string& path) const;

 private:
    std::size_t Count() const { return std::size_t(_width) * std::size_t(_height); }
    void Swap(Picture& other) noexcept {
        std::swap(_own, other._own), std::swap(_pixels, other._pixels), std::swap(_room, other._room);
        std::swap(_width, other._width), std::swap(_height, other._height);
    }

    std::unique_ptr<std::uint32_t[]> _own;
    std::uint32_t* _pixels = nullptr;  // those of _own, or those given to ViewOf
    std::size_t _room = 0;             // how many pixels _own has
    int _width = 0, _height = 0;
};

// Returns a new number at each call. Things get one after each change of their pixels, so equal numbers mean equal pixels.
unsigned NewVersion();

}  // namespace Engine
