#include "engine/draw/Blit.h"

#include <cmath>
#include <cstring>

namespace {

// `over` on premultiplied pixels; exact where the upper one is opaque or empty.
inline std::uint32_t Over(std::uint32_t below, std::uint32_t above) {
    std::uint32_t rest = 256 - (above >> 24);
    return above + (((below & 0xff00ff) * rest >> 8) & 0xff00ff) + (((below >> 8) & 0xff00ff) * rest & 0xff00ff00);
}

inline std::uint32_t Scaled(std::uint32_t pixel, std::uint32_t factor) {
    return (((pixel & 0xff00ff) * factor >> 8) & 0xff00ff) | (((pixel >> 8) & 0xff00ff) * factor & 0xff00ff00);
}

void RowOver(std::uint32_t* __restrict to, const std::uint32_t* __restrict from, int count) {
    for (int i = 0; i < count; ++i) to[i] = Over(to[i], from[i]);
}

void RowOver(std::uint32_t* __restrict to, const std::uint32_t* __restrict from, int count, const Shade& shade) {
    for (int i = 0; i < count; ++i) to[i] = Over(to[i], shade(from[i]));
}

}  // namespace

Shade Shade::Of(const Color& tint, float grey) {
    auto factor = [](float value) { return int(std::lround(std::clamp(value, 0.0f, 1.0f) * 256)); };
    float alpha = std::clamp(tint.a, 0.0f, 1.0f);
    return {factor(tint.r * alpha), factor(tint.g * alpha), factor(tint.b * alpha), factor(alpha), factor(grey)};
}

std::uint32_t Shade::operator()(std::uint32_t pixel) const {
    int r = pixel >> 16 & 255, g = pixel >> 8 & 255, b = pixel & 255, a = pixel >> 24;
    int light = (r * 77 + g * 150 + b * 29) >> 8;
    r += (light - r) * grey >> 8;
    g += (light - g) * grey >> 8;
    b += (light - b) * grey >> 8;
    return std::uint32_t(a * alpha >> 8) << 24 | std::uint32_t(r * red >> 8) << 16 | std::uint32_t(g * green >> 8) << 8 |
           std::uint32_t(b * blue >> 8);
}

std::uint32_t PixelOf(const Color& color) {
    auto byte = [](float value) { return std::uint32_t(std::lround(std::clamp(value, 0.0f, 1.0f) * 255)); };
    float alpha = std::clamp(color.a, 0.0f, 1.0f);
    return byte(alpha) << 24 | byte(color.r * alpha) << 16 | byte(color.g * alpha) << 8 | byte(color.b * alpha);
}

void Blit(Picture& to, const PixelRect& clip, Pixels from, int x, int y, const Shade& shade) {
    PixelRect area = clip.Cut({x, y, from.width, from.height});
    if (area.Empty() || shade.Invisible()) return;
    for (int row = area.y; row < area.Bottom(); ++row) {
        std::uint32_t* target = to.Row(row) + area.x;
        const std::uint32_t* source = from.Row(row - y) + (area.x - x);
        shade.Plain() ? RowOver(target, source, area.w) : RowOver(target, source, area.w, shade);
    }
}

void BlitTurned(Picture& to, const PixelRect& clip, Pixels from, const Affine& toSource, const Shade& shade) {
    if (clip.Empty() || shade.Invisible()) return;
    const int stepX = int(std::lround(toSource.a * 65536)), stepY = int(std::lround(toSource.c * 65536));
    auto pixel = [&](int x, int y) -> std::uint32_t {
        return unsigned(x) < unsigned(from.width) && unsigned(y) < unsigned(from.height) ? from.Row(y)[x] : 0;
    };
    for (int row = clip.y; row < clip.Bottom(); ++row) {
        Vec2 start = toSource({float(clip.x) + 0.5f, float(row) + 0.5f});
        auto x = std::int64_t((double(start.x) - 0.5) * 65536), y = std::int64_t((double(start.y) - 0.5) * 65536);
        std::uint32_t* target = to.Row(row) + clip.x;
        for (int i = 0; i < clip.w; ++i, x += stepX, y += stepY) {
            int left = int(x >> 16), top = int(y >> 16);
            if (left < -1 || top < -1 || left >= from.width || top >= from.height) continue;
            std::uint32_t right = x >> 8 & 255, down = y >> 8 & 255;
            std::uint32_t upper = Scaled(pixel(left, top), 256 - right) + Scaled(pixel(left + 1, top), right);
            std::uint32_t lower = Scaled(pixel(left, top + 1), 256 - right) + Scaled(pixel(left + 1, top + 1), right);
            std::uint32_t mixed = Scaled(upper, 256 - down) + Scaled(lower, down);
            if (mixed) target[i] = Over(target[i], shade.Plain() ? mixed : shade(mixed));
        }
    }
}

void FillRect(Picture& to, const PixelRect& clip, std::uint32_t pixel) {
    for (int row = clip.y; row < clip.Bottom(); ++row) {
        std::uint32_t* target = to.Row(row) + clip.x;
        if (pixel >> 24 == 255) {
            std::fill_n(target, clip.w, pixel);
        } else {
            for (int i = 0; i < clip.w; ++i) target[i] = Over(target[i], pixel);
        }
    }
}

void BlitMask(Picture& to, const PixelRect& clip, const std::uint8_t* mask, int width, int height, int x, int y, std::uint32_t pixel) {
    PixelRect area = clip.Cut({x, y, width, height});
    for (int row = area.y; row < area.Bottom(); ++row) {
        std::uint32_t* target = to.Row(row) + area.x;
        const std::uint8_t* cover = mask + std::ptrdiff_t(row - y) * width + (area.x - x);
        for (int i = 0; i < area.w; ++i) target[i] = Over(target[i], Scaled(pixel, cover[i] + (cover[i] >> 7)));
    }
}

// In two passes, each an average over the width of a target pixel or, when growing, a mix of two neighbours.
void Resample(Pixels from, Rect part, Picture& to) {
    struct Tap {
        int first;
        std::vector<float> weights;
    };
    auto taps = [](float start, float length, int count, int limit) {
        std::vector<Tap> all(std::size_t(std::max(count, 0)));
        float step = length / float(count), reach = std::max(step, 1.0f);
        for (int i = 0; i < count; ++i) {
            float middle = start + (float(i) + 0.5f) * step, low = middle - reach / 2, high = middle + reach / 2;
            int first = std::clamp(int(std::floor(low)), 0, limit - 1), last = std::clamp(int(std::ceil(high)) - 1, first, limit - 1);
            Tap& tap = all[std::size_t(i)];
            tap.first = first;
            float sum = 0;
            for (int k = first; k <= last; ++k) {
                float weight = std::max(1e-6f, std::min(high, float(k + 1)) - std::max(low, float(k)));
                tap.weights.push_back(weight);
                sum += weight;
            }
            for (float& weight : tap.weights) weight /= sum;
        }
        return all;
    };
    const int width = to.Width(), height = to.Height();
    if (width <= 0 || height <= 0) return;
    if (!from.data || from.width <= 0 || from.height <= 0) return to.Clear();
    auto across = taps(part.x, part.w, width, from.width), down = taps(part.y, part.h, height, from.height);
    int top = down.front().first, bottom = down.back().first + int(down.back().weights.size());
    std::vector<float> rows(std::size_t(bottom - top) * std::size_t(width) * 4);
    for (int y = top; y < bottom; ++y) {
        const std::uint32_t* source = from.Row(y);
        float* out = rows.data() + std::ptrdiff_t(y - top) * width * 4;
        for (int x = 0; x < width; ++x, out += 4) {
            const Tap& tap = across[std::size_t(x)];
            float sum[4] = {};
            const std::uint32_t* pixel = source + tap.first;
            for (float weight : tap.weights) {
                for (int c = 0; c < 4; ++c) sum[c] += float(*pixel >> (c * 8) & 255) * weight;
                ++pixel;
            }
            std::memcpy(out, sum, sizeof sum);
        }
    }
    std::vector<float> line(std::size_t(width) * 4);
    for (int y = 0; y < height; ++y) {
        const Tap& tap = down[std::size_t(y)];
        std::fill(line.begin(), line.end(), 0.5f);
        const float* source = rows.data() + std::ptrdiff_t(tap.first - top) * width * 4;
        for (float weight : tap.weights) {
            for (std::size_t i = 0; i < line.size(); ++i) line[i] += source[i] * weight;
            source += width * 4;
        }
        std::uint32_t* out = to.Row(y);
        for (int x = 0; x < width; ++x) {
            const float* c = line.data() + std::ptrdiff_t(x) * 4;
            out[x] = std::uint32_t(c[0]) | std::uint32_t(c[1]) << 8 | std::uint32_t(c[2]) << 16 | std::uint32_t(c[3]) << 24;
        }
    }
}
