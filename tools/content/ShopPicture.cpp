#include "ShopPicture.h"

#include <cmath>
#include <vector>

namespace {

constexpr std::uint32_t kShadow[] = {14, 34, 30};  // as tools/art/camera.py paints it
constexpr std::uint32_t kDarkest = 124;            // the largest alpha of a cast shadow

std::uint32_t Channel(std::uint32_t pixel, int which) { return pixel >> (16 - 8 * which) & 255; }

bool IsCastShadow(std::uint32_t pixel) {
    constexpr int kSimilar = 8;
    const std::uint32_t alpha = pixel >> 24;
    if (alpha > kDarkest) return false;
    for (int i = 0; i < 3; ++i)
        if (std::abs(int(Channel(pixel, i)) - int(kShadow[i] * alpha / 255)) > kSimilar) return false;
    return true;
}

PixelRect Solid(const Picture& picture) {
    PixelRect solid;
    for (int y = 0; y < picture.Height(); ++y)
        for (int x = 0; x < picture.Width(); ++x)
            if (picture.At(x, y) >> 24 > kDarkest) solid = solid.Around({x, y, 1, 1});
    return solid;
}

// Replaces each value of a row by the mean of its neighbours. The row has `count` values, `step` apart.
void Blur(float* row, int count, int step, int reach, std::vector<float>& sums) {
    sums.assign(std::size_t(count) + 1, 0);
    for (int i = 0; i < count; ++i) sums[std::size_t(i) + 1] = sums[std::size_t(i)] + row[i * step];
    for (int i = 0; i < count; ++i)
        row[i * step] = (sums[std::size_t(std::min(count, i + reach + 1))] - sums[std::size_t(std::max(0, i - reach))]) /
                        float(2 * reach + 1);
}

}  // namespace

Picture ShopPicture(const Picture& onMap) {
    const PixelRect solid = Solid(onMap);
    if (solid.Empty()) return onMap;
    const int reach = std::max(2, int(std::lround(std::max(solid.w, solid.h) * 0.022))), margin = reach * 3;
    const int width = solid.w + 2 * margin, height = solid.h + 2 * margin;
    Picture picture(width, height);
    picture.Clear();
    std::vector<float> shade(std::size_t(width * height)), sums;
    // Only the lowest part of the object casts the shadow: half as high as the object is wide, like the ground that it covers.
    const float foot = float(solid.w) / 2;
    for (int y = 0; y < solid.h; ++y)
        for (int x = 0; x < solid.w; ++x) {
            const std::uint32_t pixel = onMap.At(solid.x + x, solid.y + y);
            if (IsCastShadow(pixel)) continue;
            picture.Row(margin + y)[margin + x] = pixel;
            const float near = std::clamp((float(y - solid.h) + foot) / (foot / 2), 0.0f, 1.0f);
            shade[std::size_t((margin + y + reach) * width + margin + x)] = near * float(pixel >> 24) / 255;
        }
    for (int pass = 0; pass < 2; ++pass) {
        for (int y = 0; y < height; ++y) Blur(&shade[std::size_t(y * width)], width, 1, reach, sums);
        for (int x = 0; x < width; ++x) Blur(&shade[std::size_t(x)], height, width, reach, sums);
    }
    constexpr float kStrength = 0.42f;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            std::uint32_t& pixel = picture.Row(y)[x];
            const float below = kStrength * shade[std::size_t(y * width + x)] * float(255 - (pixel >> 24)) / 255;
            pixel += std::uint32_t(std::lround(below * 255)) << 24;
            for (int i = 0; i < 3; ++i) pixel += std::uint32_t(below * float(kShadow[i])) << (16 - 8 * i);
        }
    return picture;
}
