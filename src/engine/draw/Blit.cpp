#include "engine/draw/Blit.h"

#include <cmath>
#include <cstring>

// Compiled once for any processor and once for those with wide registers; the program takes the better one when it starts.
#if defined(__x86_64__) && !defined(__SANITIZE_ADDRESS__) && !(defined(__has_feature) && __has_feature(address_sanitizer))
#define FAST __attribute__((target_clones("avx2", "default")))
#else
#define FAST
#endif

namespace {

// `over` on premultiplied pixels; exact where the upper one is opaque or empty.
inline std::uint32_t Over(std::uint32_t below, std::uint32_t above) {
    std::uint32_t rest = 256 - (above >> 24);
    return above + (((below & 0xff00ff) * rest >> 8) & 0xff00ff) + (((below >> 8) & 0xff00ff) * rest & 0xff00ff00);
}

inline std::uint32_t Scaled(std::uint32_t pixel, std::uint32_t factor) {
    return (((pixel & 0xff00ff) * factor >> 8) & 0xff00ff) | (((pixel >> 8) & 0xff00ff) * factor & 0xff00ff00);
}

// Eight pixels at a time: red and blue in one number, alpha and green in another, each with room for a product of 16 bits.
using Eight = std::uint32_t __attribute__((vector_size(32)));
using Halves = std::uint16_t __attribute__((vector_size(32)));
#define EIGHT_OVER(below, above)                                                                       \
    ({                                                                                                 \
        Eight over = (above), under = (below), rest = 256 - (over >> 24);                              \
        auto factor = (Halves)(rest | rest << 16);                                                     \
        auto rb = (Halves)(under & 0xff00ff) * factor >> 8, ag = (Halves)(under >> 8 & 0xff00ff) * factor; \
        over + (Eight)rb + ((Eight)ag & 0xff00ff00);                                                   \
    })

FAST void RowOver(std::uint32_t* __restrict to, const std::uint32_t* __restrict from, int count) {
    int i = 0;
    for (; i + 8 <= count; i += 8) {
        Eight above, below;
        std::memcpy(&above, from + i, sizeof above);
        std::memcpy(&below, to + i, sizeof below);
        below = EIGHT_OVER(below, above);
        std::memcpy(to + i, &below, sizeof below);
    }
    for (; i < count; ++i) to[i] = Over(to[i], from[i]);
}

FAST void RowTinted(std::uint32_t* __restrict to, const std::uint32_t* __restrict from, int count, const Shade& shade) {
    const Eight none = {};
    const auto rbFactor = (Halves)(none + std::uint32_t(shade.red << 16 | shade.blue)), agFactor = (Halves)(none + std::uint32_t(shade.alpha << 16 | shade.green));
    int i = 0;
    for (; i + 8 <= count; i += 8) {
        Eight source, below;
        std::memcpy(&source, from + i, sizeof source);
        std::memcpy(&below, to + i, sizeof below);
        auto rb = (Halves)(source & 0xff00ff) * rbFactor >> 8, ag = (Halves)(source >> 8 & 0xff00ff) * agFactor;
        below = EIGHT_OVER(below, (Eight)rb | ((Eight)ag & 0xff00ff00));
        std::memcpy(to + i, &below, sizeof below);
    }
    for (; i < count; ++i) to[i] = Over(to[i], shade(from[i]));
}

void RowOver(std::uint32_t* to, const std::uint32_t* from, int count, const Shade& shade) {
    if (shade.grey == 0) return RowTinted(to, from, count, shade);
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

namespace {

// Which source pixels make each target pixel, with weights that add up to 256.
struct Taps {
    std::vector<int> first, start;      // of the source; of the weights, with one more at the end
    std::vector<std::uint16_t> weights;

    // `count` target pixels from the `skip`th on, where a source length of `step` makes one.
    Taps(float from, float step, int skip, int count, int limit) {
        float reach = std::max(step, 1.0f);
        first.reserve(std::size_t(count)), start.reserve(std::size_t(count) + 1);
        for (int i = skip; i < skip + count; ++i) {
            float middle = from + (float(i) + 0.5f) * step, low = middle - reach / 2, high = middle + reach / 2;
            int begin = std::clamp(int(std::floor(low)), 0, limit - 1), end = std::clamp(int(std::ceil(high)), begin + 1, limit);
            first.push_back(begin);
            start.push_back(int(weights.size()));
            float scale = 256 / std::max(1e-6f, std::min(high, float(end)) - std::max(low, float(begin))), sum = 0;
            int given = 0;
            for (int k = begin; k < end; ++k) {
                sum += std::max(0.0f, std::min(high, float(k + 1)) - std::max(low, float(k))) * scale;
                int whole = k + 1 == end ? 256 : std::clamp(int(std::lround(sum)), given, 256);
                weights.push_back(std::uint16_t(whole - given));
                given = whole;
            }
        }
        start.push_back(int(weights.size()));
    }
    int End(int i) const { return first[std::size_t(i)] + start[std::size_t(i) + 1] - start[std::size_t(i)]; }
};

FAST void AddRow(std::uint16_t* __restrict sums, const std::uint8_t* __restrict from, int count, std::uint16_t weight) {
    for (int i = 0; i < count; ++i) sums[i] = std::uint16_t(sums[i] + from[i] * weight);
}
FAST void Halve(std::uint16_t* sums, int count) {
    for (int i = 0; i < count; ++i) sums[i] = std::uint16_t(sums[i] + 128) >> 8;
}

}  // namespace

// First the rows of each target row into one, then its columns; four 16-bit sums travel in one 64-bit number.
void Resample(Pixels from, Rect part, Picture& to, const PixelRect& over, const PixelRect& clip) {
    PixelRect area = clip.Cut(over);
    if (area.Empty() || !from.data || from.width <= 0 || from.height <= 0) return;
    Taps across(part.x, part.w / float(over.w), area.x - over.x, area.w, from.width);
    Taps down(part.y, part.h / float(over.h), area.y - over.y, area.h, from.height);
    const int left = across.first.front(), width = across.End(area.w - 1) - left;
    std::vector<std::uint64_t> line(static_cast<std::size_t>(width));
    auto* sums = reinterpret_cast<std::uint16_t*>(line.data());
    for (int y = 0; y < area.h; ++y) {
        std::fill(line.begin(), line.end(), 0);
        const std::uint32_t* source = from.Row(down.first[std::size_t(y)]) + left;
        for (int k = down.start[std::size_t(y)]; k < down.start[std::size_t(y) + 1]; ++k, source += from.stride)
            if (down.weights[std::size_t(k)]) AddRow(sums, reinterpret_cast<const std::uint8_t*>(source), width * 4, down.weights[std::size_t(k)]);
        Halve(sums, width * 4);
        std::uint32_t* out = to.Row(area.y + y) + area.x;
        const std::uint16_t* weight = across.weights.data();
        for (int x = 0; x < area.w; ++x) {
            const std::uint64_t* pixel = line.data() + (across.first[std::size_t(x)] - left);
            std::uint64_t sum = 0x0080008000800080;
            for (const std::uint16_t* end = across.weights.data() + across.start[std::size_t(x) + 1]; weight < end; ++weight) sum += *pixel++ * *weight;
            sum = sum >> 8 & 0x00ff00ff00ff00ff;
            sum = (sum | sum >> 8) & 0x0000ffff0000ffff;
            out[x] = std::uint32_t(sum | sum >> 16);
        }
    }
}
