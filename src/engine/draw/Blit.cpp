#include "engine/draw/Blit.h"

#include <cmath>
#include <cstring>
#include <vector>

inline namespace Engine {

// FAST functions are compiled twice, for any processor and for those with AVX2. The program chooses between them at its start.
#ifdef __has_feature
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
#define FAST
#endif
#endif
#if !defined(FAST) && defined(__x86_64__) && !defined(__SANITIZE_ADDRESS__)
#define FAST __attribute__((target_clones("avx2", "default")))
#elif !defined(FAST)
#define FAST
#endif

namespace {

// Blends a premultiplied pixel over another one. Exact where the upper one is opaque or fully transparent.
inline std::uint32_t Over(std::uint32_t below, std::uint32_t above) {
    std::uint32_t rest = 256 - (above >> 24);
    return above + (((below & 0xff00ff) * rest >> 8) & 0xff00ff) + (((below >> 8) & 0xff00ff) * rest & 0xff00ff00);
}

inline std::uint32_t Scaled(std::uint32_t pixel, std::uint32_t factor) {
    return (((pixel & 0xff00ff) * factor >> 8) & 0xff00ff) | (((pixel >> 8) & 0xff00ff) * factor & 0xff00ff00);
}

// The same for eight pixels at a time: red and blue in one vector, alpha and green in another, so that each channel has room
// for a product of 16 bits.
using Eight = std::uint32_t __attribute__((vector_size(32)));
using Halves = std::uint16_t __attribute__((vector_size(32)));
#define EIGHT_OVER(below, above)                                                                           \
    ({                                                                                                     \
        Eight over = (above), under = (below), rest = 256 - (over >> 24);                                  \
        auto factor = (Halves)(rest | rest << 16);                                                         \
        auto rb = (Halves)(under & 0xff00ff) * factor >> 8, ag = (Halves)(under >> 8 & 0xff00ff) * factor; \
        over + (Eight)rb + ((Eight)ag & 0xff00ff00);                                                       \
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

FAST void RowFilled(std::uint32_t* to, int count, std::uint32_t pixel) {
    for (int i = 0; i < count; ++i) to[i] = Over(to[i], pixel);
}

FAST void RowTinted(std::uint32_t* __restrict to, const std::uint32_t* __restrict from, int count, const Shade& shade) {
    const Eight none = {};
    const auto rbFactor = (Halves)(none + std::uint32_t(shade.red << 16 | shade.blue)),
               agFactor = (Halves)(none + std::uint32_t(shade.alpha << 16 | shade.green));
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

namespace {

using TwoPixels = std::uint8_t __attribute__((vector_size(8)));
using Sums = std::uint16_t __attribute__((vector_size(16)));

// Interpolates between four pixels: two of the upper row and two of the lower. `right` and `down` are the distances from the
// upper left pixel, in 256ths.
inline std::uint32_t Mix(const std::uint32_t* upper, const std::uint32_t* lower, std::uint32_t right, std::uint32_t down) {
    TwoPixels up, low;
    std::memcpy(&up, upper, 8);
    std::memcpy(&low, lower, 8);
    Sums column =
        __builtin_convertvector(up, Sums) * std::uint16_t(256 - down) + __builtin_convertvector(low, Sums) * std::uint16_t(down);
    column >>= 8;
    const auto r = std::uint16_t(right), l = std::uint16_t(256 - right);
    column *= Sums{l, l, l, l, r, r, r, r};
    Sums sum = (column + __builtin_shufflevector(column, column, 4, 5, 6, 7, 0, 1, 2, 3)) >> 8;
    TwoPixels mixed = __builtin_convertvector(sum, TwoPixels);
    std::uint32_t pixel;
    std::memcpy(&pixel, &mixed, 4);
    return pixel;
}

// Narrows the steps from `first` up to `last` to those at which from + i * step lies in [low, high).
void Within(std::int64_t from, std::int64_t step, std::int64_t low, std::int64_t high, int& first, int& last) {
    if (step == 0) {
        if (from < low || from >= high) last = first;
        return;
    }
    auto ceiling = [](std::int64_t a, std::int64_t b) { return a / b + (a % b != 0 && (a < 0) == (b < 0)); };
    std::int64_t begin = step > 0 ? ceiling(low - from, step) : ceiling(high - 1 - from, step);
    std::int64_t end = step > 0 ? ceiling(high - from, step) : ceiling(low - 1 - from, step);
    first = int(std::clamp<std::int64_t>(begin, first, last));
    last = int(std::clamp<std::int64_t>(end, first, last));
}

}  // namespace

void BlitTurned(Picture& to, const PixelRect& clip, Pixels from, const Affine& toSource, const Shade& shade) {
    if (clip.Empty() || shade.Invisible()) return;
    constexpr std::int64_t kOne = 65536;
    const std::int64_t stepX = std::llround(double(toSource.a) * kOne), stepY = std::llround(double(toSource.c) * kOne);
    const bool plain = shade.Plain();
    auto pixel = [&](int x, int y) -> std::uint32_t {
        return unsigned(x) < unsigned(from.width) && unsigned(y) < unsigned(from.height) ? from.Row(y)[x] : 0;
    };
    for (int row = clip.y; row < clip.Bottom(); ++row) {
        Vec2 start = toSource({float(clip.x) + 0.5f, float(row) + 0.5f});
        const auto startX = std::int64_t(std::floor((double(start.x) - 0.5) * kOne)),
                   startY = std::int64_t(std::floor((double(start.y) - 0.5) * kOne));
        // From `first` to `last` the source is hit at all; from `inner` to `outer` all four neighbours lie in it.
        int first = 0, last = clip.w;
        Within(startX, stepX, -kOne, from.width * kOne, first, last);
        Within(startY, stepY, -kOne, from.height * kOne, first, last);
        int inner = first, outer = last;
        Within(startX, stepX, 0, (from.width - 1) * kOne, inner, outer);
        Within(startY, stepY, 0, (from.height - 1) * kOne, inner, outer);
        std::uint32_t* target = to.Row(row) + clip.x;
        std::int64_t x = startX + first * stepX, y = startY + first * stepY;
        auto blend = [&](int i, std::uint32_t mixed) {
            if (mixed) target[i] = Over(target[i], plain ? mixed : shade(mixed));
        };
        auto edge = [&](int i) {
            int left = int(x >> 16), top = int(y >> 16);
            std::uint32_t upper[] = {pixel(left, top), pixel(left + 1, top)},
                          lower[] = {pixel(left, top + 1), pixel(left + 1, top + 1)};
            blend(i, Mix(upper, lower, x >> 8 & 255, y >> 8 & 255));
        };
        int i = first;
        for (; i < inner; ++i, x += stepX, y += stepY) edge(i);
        for (; i < outer; ++i, x += stepX, y += stepY) {
            const std::uint32_t* upper = from.data + (y >> 16) * from.stride + (x >> 16);
            blend(i, Mix(upper, upper + from.stride, x >> 8 & 255, y >> 8 & 255));
        }
        for (; i < last; ++i, x += stepX, y += stepY) edge(i);
    }
}

void FillRect(Picture& to, const PixelRect& clip, std::uint32_t pixel) {
    for (int row = clip.y; row < clip.Bottom(); ++row) {
        std::uint32_t* target = to.Row(row) + clip.x;
        pixel >> 24 == 255 ? void(std::fill_n(target, clip.w, pixel)) : RowFilled(target, clip.w, pixel);
    }
}

void BlitMask(Picture& to, const PixelRect& clip, const std::uint8_t* mask, int width, int height, int x, int y,
              std::uint32_t pixel) {
    PixelRect area = clip.Cut({x, y, width, height});
    for (int row = area.y; row < area.Bottom(); ++row) {
        std::uint32_t* target = to.Row(row) + area.x;
        const std::uint8_t* cover = mask + std::ptrdiff_t(row - y) * width + (area.x - x);
        for (int i = 0; i < area.w; ++i) target[i] = Over(target[i], Scaled(pixel, cover[i] + (cover[i] >> 7)));
    }
}

namespace {

// Which source pixels contribute to each target pixel, with weights that add up to 256. All have the same number of weights;
// the last ones are often 0.
struct ScaleWeights {
    int count = 1;
    std::vector<int> first;
    std::vector<std::uint16_t> weights;

    // `length` source pixels, beginning at `from`, become `scaled` target pixels. Computes `shown` of these after `skip` others.
    ScaleWeights(float from, float length, int scaled, int skip, int shown, int size) {
        const float step = length / float(scaled);
        // Use no source pixels outside the wanted part: something else may be there.
        const int least = std::clamp(int(std::floor(from + 0.01f)), 0, size - 1),
                  limit = std::clamp(int(std::ceil(from + length - 0.01f)), least + 1, size);
        const float reach = std::max(step, 1.0f);
        count = std::min(limit - least, int(std::ceil(reach)) + 1);
        first.resize(std::size_t(shown)), weights.resize(std::size_t(shown * count));
        std::uint16_t* weight = weights.data();
        for (int i = 0; i < shown; ++i, weight += count) {
            float middle = from + (float(skip + i) + 0.5f) * step, low = middle - reach / 2, high = middle + reach / 2;
            int begin = std::clamp(int(std::floor(low)), least, limit - 1),
                end = std::clamp(int(std::ceil(high)), begin + 1, std::min(limit, begin + count));
            first[std::size_t(i)] = begin;
            float scale = 256 / std::max(1e-6f, std::min(high, float(end)) - std::max(low, float(begin))), sum = 0;
            int given = 0;
            for (int k = begin; k < end; ++k) {
                sum += std::max(0.0f, std::min(high, float(k + 1)) - std::max(low, float(k))) * scale;
                int whole = k + 1 == end ? 256 : std::clamp(int(sum + 0.5f), given, 256);
                weight[k - begin] = std::uint16_t(whole - given);
                given = whole;
            }
        }
    }
};

// The weighted sum of some rows, sixteen channels at a time.
FAST void MixRows(std::uint16_t* __restrict sums, const std::uint8_t* __restrict from, std::ptrdiff_t stride,
                  const std::uint16_t* weights, int used, int count) {
    using Bytes = std::uint8_t __attribute__((vector_size(16)));
    using Wide = std::uint16_t __attribute__((vector_size(32)));
    int i = 0;
    for (; i + 16 <= count; i += 16) {
        Wide sum = Wide{} + std::uint16_t(128);
        for (int k = 0; k < used; ++k) {
            Bytes row;
            std::memcpy(&row, from + k * stride + i, sizeof row);
            sum += __builtin_convertvector(row, Wide) * weights[k];
        }
        sum >>= 8;
        std::memcpy(sums + i, &sum, sizeof sum);
    }
    for (; i < count; ++i) {
        unsigned sum = 128;
        for (int k = 0; k < used; ++k) sum += from[k * stride + i] * weights[k];
        sums[i] = std::uint16_t(sum >> 8);
    }
}

FAST void MixTwoRows(std::uint16_t* __restrict sums, const std::uint8_t* __restrict one, const std::uint8_t* __restrict other,
                     std::uint16_t weight, std::uint16_t rest, int count) {
    for (int i = 0; i < count; ++i) sums[i] = std::uint16_t(one[i] * weight + other[i] * rest + 128) >> 8;
}

// Up to four neighbours are mixed at once. For that, SpreadWeights repeats each weight for the four channels of a pixel.
constexpr int kFew = 4;

std::vector<std::uint16_t> SpreadWeights(const ScaleWeights& across) {
    std::vector<std::uint16_t> spread(across.first.size() * kFew * 4);
    for (std::size_t i = 0; i < across.first.size(); ++i)
        for (int k = 0; k < across.count; ++k)
            std::fill_n(&spread[(i * kFew + std::size_t(k)) * 4], 4,
                        across.weights[i * std::size_t(across.count) + std::size_t(k)]);
    return spread;
}

FAST void MixFewColumns(std::uint32_t* __restrict out, const std::uint64_t* __restrict line, const int* first,
                        const std::uint16_t* __restrict weights, int count) {
    using FourPixels = std::uint16_t __attribute__((vector_size(32)));
    using Two = std::uint16_t __attribute__((vector_size(16)));
    using Bytes = std::uint8_t __attribute__((vector_size(8)));
    for (int i = 0; i < count; ++i) {
        FourPixels four, weight;
        std::memcpy(&four, line + first[i], sizeof four);
        std::memcpy(&weight, weights + i * kFew * 4, sizeof weight);
        four *= weight;
        const Two two = __builtin_shufflevector(four, four, 0, 1, 2, 3, 4, 5, 6, 7) +
                        __builtin_shufflevector(four, four, 8, 9, 10, 11, 12, 13, 14, 15);
        const Two sum = (two + __builtin_shufflevector(two, two, 4, 5, 6, 7, 0, 1, 2, 3) + std::uint16_t(128)) >> 8;
        const Bytes pixel = __builtin_convertvector(sum, Bytes);
        std::memcpy(out + i, &pixel, 4);
    }
}

void MixManyColumns(std::uint32_t* out, const std::uint64_t* line, const ScaleWeights& across) {
    const std::uint16_t* weight = across.weights.data();
    for (int first : across.first) {
        const std::uint64_t* pixel = line + first;
        std::uint64_t sum = 0x0080008000800080;
        for (int k = 0; k < across.count; ++k) sum += pixel[k] * weight[k];
        weight += across.count;
        sum = sum >> 8 & 0x00ff00ff00ff00ff;
        sum = (sum | sum >> 8) & 0x0000ffff0000ffff;
        *out++ = std::uint32_t(sum | sum >> 16);
    }
}

}  // namespace

// For each target row, mixes the source rows into one line, and then the columns of that line. A pixel of the line is a 64-bit
// number with 16 bits for each channel.
void Resample(const StoredPixels& from, Rect part, Picture& to, const PixelRect& over, const PixelRect& clip) {
    const PixelRect area = clip.Cut(over);
    if (area.Empty() || from.width <= 0 || from.height <= 0) return;
    ScaleWeights across(part.x, part.w, over.w, area.x - over.x, area.w, from.width);
    const ScaleWeights down(part.y, part.h, over.h, area.y - over.y, area.h, from.height);
    const int left = across.first.front(), width = std::min(across.first.back() + across.count, from.width) - left;
    for (int& first : across.first) first -= left;
    // Longer than `width`: MixFewColumns also reads pixels behind it, with a weight of 0.
    std::vector<std::uint64_t> line(std::size_t(width + std::max(across.count, kFew)));
    auto* sums = reinterpret_cast<std::uint16_t*>(line.data());
    const bool few = across.count <= kFew,
               copied = part == Rect{std::floor(part.x), std::floor(part.y), float(over.w), float(over.h)} && part.x >= 0 &&
                        part.y >= 0 && part.Right() <= float(from.width) && part.Top() <= float(from.height);
    const std::vector<std::uint16_t> spread = few && !copied ? SpreadWeights(across) : std::vector<std::uint16_t>{};

    const Pixels rows = from.Rows(down.first.front(), std::min(down.first.back() + down.count, from.height));
    const std::uint16_t* weight = down.weights.data();
    for (int y = 0; y < area.h; ++y, weight += down.count) {
        int used = down.count;
        while (used > 1 && !weight[used - 1]) --used;
        const int top = down.first[std::size_t(y)];
        std::uint32_t* out = to.Row(area.y + y) + area.x;
        if (copied) {
            std::copy_n(rows.Row(top) + left, area.w, out);
            continue;
        }
        const auto* first = reinterpret_cast<const std::uint8_t*>(rows.Row(top) + left);
        const std::ptrdiff_t stride = std::ptrdiff_t(rows.stride) * 4;
        used == 2 ? MixTwoRows(sums, first, first + stride, weight[0], weight[1], width * 4)
                  : MixRows(sums, first, stride, weight, used, width * 4);
        few ? MixFewColumns(out, line.data(), across.first.data(), spread.data(), area.w)
            : MixManyColumns(out, line.data(), across);
    }
}

PixelRect Stretch(const Pixels& from, const PixelRect& changed, Picture& to) {
    // One pixel more on all sides, because scaling also mixes the changed pixels into their neighbours.
    const auto low = [](int at, int size, int wide) { return std::max(0, (at - 1) * wide / size); };
    const auto high = [](int at, int size, int wide) { return std::min(wide, ((at + 1) * wide + size - 1) / size); };
    const int left = low(changed.x, from.width, to.Width()), top = low(changed.y, from.height, to.Height());
    const PixelRect written{left, top, high(changed.Right(), from.width, to.Width()) - left,
                            high(changed.Bottom(), from.height, to.Height()) - top};
    Resample(from, {0, 0, float(from.width), float(from.height)}, to, to.Area(), written);
    return written;
}

void Sharpen(Picture& picture, float share) {
    const int width = picture.Width(), height = picture.Height(), strength = int(share * 64);
    if (width < 3 || height < 3 || strength <= 0) return;
    std::vector<std::uint32_t> above(picture.Row(0), picture.Row(0) + width), current(static_cast<std::size_t>(width));
    for (int y = 1; y + 1 < height; ++y) {
        std::uint32_t* row = picture.Row(y);
        const std::uint32_t* below = picture.Row(y + 1);
        std::copy(row, row + width, current.begin());
        for (int x = 1; x + 1 < width; ++x) {
            const std::uint32_t pixel = current[std::size_t(x)], alpha = pixel >> 24;
            if (!alpha) continue;
            const std::uint32_t around[] = {above[std::size_t(x)], below[x], current[std::size_t(x) - 1],
                                            current[std::size_t(x) + 1]};
            std::uint32_t sharp = pixel & 0xff000000;
            for (int shift = 0; shift < 24; shift += 8) {
                int own = int(pixel >> shift & 255), mean = 0;
                for (std::uint32_t neighbour : around) mean += int(neighbour >> shift & 255);
                // The colours are premultiplied, so none may become larger than alpha.
                sharp |= std::uint32_t(std::clamp(own + (own * 4 - mean) * strength / 256, 0, int(alpha))) << shift;
            }
            row[x] = sharp;
        }
        above.swap(current);
    }
}

}  // namespace Engine
