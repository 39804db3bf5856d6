#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>

inline namespace Engine {

// A rectangle of whole pixels; y grows downwards from the top row.
struct PixelRect {
    int x = 0, y = 0, w = 0, h = 0;

    int Right() const { return x + w; }
    int Bottom() const { return y + h; }
    bool Empty() const { return w <= 0 || h <= 0; }
    bool Touches(const PixelRect& o) const { return x < o.Right() && o.x < Right() && y < o.Bottom() && o.y < Bottom(); }
    bool Holds(const PixelRect& o) const { return o.x >= x && o.y >= y && o.Right() <= Right() && o.Bottom() <= Bottom(); }
    PixelRect Cut(const PixelRect& o) const {
        int left = std::max(x, o.x), top = std::max(y, o.y);
        return {left, top, std::max(0, std::min(Right(), o.Right()) - left), std::max(0, std::min(Bottom(), o.Bottom()) - top)};
    }
    PixelRect Around(const PixelRect& o) const {
        if (Empty()) return o;
        if (o.Empty()) return *this;
        int left = std::min(x, o.x), top = std::min(y, o.y);
        return {left, top, std::max(Right(), o.Right()) - left, std::max(Bottom(), o.Bottom()) - top};
    }
    friend bool operator==(const PixelRect&, const PixelRect&) = default;
};

// A view of existing pixels: 0xAARRGGBB, with the colours already multiplied by alpha. Rows are `stride` pixels apart.
struct Pixels {
    const std::uint32_t* data = nullptr;
    int width = 0, height = 0, stride = 0;

    const std::uint32_t* Row(int y) const { return data + std::ptrdiff_t(y) * stride; }
    Pixels Part(const PixelRect& r) const { return {data + std::ptrdiff_t(r.y) * stride + r.x, r.w, r.h, stride}; }
};

}  // namespace Engine
