#include "engine/Stretch.h"

#include <algorithm>
#include <vector>

namespace {
// Where a target pixel lies in the source: the pixel before it, and how far it is on the way to the next (0 to 256).
struct Spot {
    int at, next, share;
};

Spot SpotOf(int target, int targetSize, int sourceSize) {
    // The middles of the pixels lie over each other.
    int place = int((std::int64_t(2 * target + 1) * sourceSize * 128) / targetSize) - 128;
    int at = std::max(0, place) >> 8;
    return {at, std::min(at + 1, sourceSize - 1), std::max(0, place) & 255};
}

std::uint32_t Mix(std::uint32_t a, std::uint32_t b, std::uint32_t share) {
    std::uint32_t odd = (((a >> 8) & 0xFF00FF) * (256 - share) + ((b >> 8) & 0xFF00FF) * share) & 0xFF00FF00;
    std::uint32_t even = (((a & 0xFF00FF) * (256 - share) + (b & 0xFF00FF) * share) >> 8) & 0xFF00FF;
    return odd | even;
}
}  // namespace

PixelRect Stretch(const Pixels& from, const PixelRect& changed, std::uint32_t* to, int width, int height, int stride) {
    // Neighbours mix with what changed, so one source pixel more all around.
    int left = std::max(0, (changed.x - 1) * width / from.width),
        right = std::min(width, ((changed.Right() + 1) * width + from.width - 1) / from.width);
    int top = std::max(0, (changed.y - 1) * height / from.height),
        bottom = std::min(height, ((changed.Bottom() + 1) * height + from.height - 1) / from.height);
    PixelRect written{left, top, std::max(0, right - left), std::max(0, bottom - top)};
    if (written.Empty()) return written;

    std::vector<Spot> spots(std::size_t(written.w));
    for (int x = 0; x < written.w; ++x) spots[std::size_t(x)] = SpotOf(left + x, width, from.width);
    // Two source rows in the target's width; most target rows need the same two as the one before.
    std::vector<std::uint32_t> rows[2] = {std::vector<std::uint32_t>(spots.size()), std::vector<std::uint32_t>(spots.size())};
    int have[2] = {-1, -1};
    auto widen = [&](int slot, int y) {
        if (have[slot] == y) return;
        have[slot] = y;
        const std::uint32_t* source = from.Row(y);
        std::uint32_t* wide = rows[slot].data();
        for (std::size_t x = 0; x < spots.size(); ++x)
            wide[x] = Mix(source[spots[x].at], source[spots[x].next], std::uint32_t(spots[x].share));
    };
    for (int y = top; y < bottom; ++y) {
        Spot spot = SpotOf(y, height, from.height);
        if (have[1] == spot.at) std::swap(rows[0], rows[1]), std::swap(have[0], have[1]);
        widen(0, spot.at);
        widen(1, spot.next);
        std::uint32_t* row = to + std::ptrdiff_t(y) * stride + left;
        const std::uint32_t *upper = rows[0].data(), *lower = rows[1].data();
        for (int x = 0; x < written.w; ++x) row[x] = Mix(upper[x], lower[x], std::uint32_t(spot.share));
    }
    return written;
}
