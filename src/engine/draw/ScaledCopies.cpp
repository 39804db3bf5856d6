#include "engine/draw/ScaledCopies.h"

#include <bit>
#include <cmath>
#include <unordered_map>
#include <vector>

#include "engine/draw/Blit.h"
#include "engine/draw/PixelCache.h"

inline namespace Engine {

namespace {

struct WantedHash {
    std::size_t operator()(const ScaledCopies::Wanted& w) const {
        std::uint64_t mixed = std::uint64_t(reinterpret_cast<std::uintptr_t>(w.what)) ^ std::uint64_t(w.width) << 48 ^
                              std::uint64_t(w.height) << 32;
        for (float value : {w.part.x, w.part.y, w.part.w, w.part.h})
            mixed = (mixed ^ std::bit_cast<std::uint32_t>(value)) * 0x9e3779b97f4a7c15u;
        return std::size_t((mixed ^ w.version ^ unsigned(w.flipX) << 9 ^ unsigned(w.flipY) << 10) * 0x9e3779b97f4a7c15u >> 16);
    }
};
struct Copy {
    PixelCache::Block block;
    int width = 0, height = 0;
};
std::unordered_map<ScaledCopies::Wanted, Copy, WantedHash> copies;

Copy& EntryFor(const ScaledCopies::Wanted& wanted) {
    constexpr std::size_t kMany = 4096;  // entries; most of them have lost their pixels by then
    if (copies.size() > kMany) std::erase_if(copies, [](const auto& entry) { return !entry.second.block.Pixels(); });
    return copies[wanted];
}

// Get looks for equal columns or rows only if it enlarges a picture more than this, as it does with the edges of a window.
constexpr float kEnlargedMuch = 2;

// The pixels that the part touches.
PixelRect Whole(Pixels from, const Rect& part) {
    const int x = int(part.x + 0.01f), y = int(part.y + 0.01f);
    return PixelRect{0, 0, from.width, from.height}.Cut(
        {x, y, int(std::ceil(part.Right() - 0.01f)) - x, int(std::ceil(part.Top() - 0.01f)) - y});
}
// Whether each row has a single colour, so that all columns are equal.
bool HasPlainRows(Pixels from, const Rect& part) {
    const PixelRect area = Whole(from, part);
    for (int y = area.y; y < area.Bottom(); ++y)
        for (const std::uint32_t *row = from.Row(y), *at = row + area.x; at < row + area.Right(); ++at)
            if (*at != row[area.x]) return false;
    return !area.Empty();
}
bool HasPlainColumns(Pixels from, const Rect& part) {
    const PixelRect area = Whole(from, part);
    const std::uint32_t* first = from.Row(area.y) + area.x;
    for (int y = area.y; y < area.Bottom(); ++y)
        if (!std::equal(first, first + area.w, from.Row(y) + area.x)) return false;
    return !area.Empty();
}

}  // namespace

Pixels ScaledCopies::Get(const Wanted& wanted, const StoredPixels& from) {
    Copy& copy = EntryFor(wanted);
    if (const std::uint32_t* pixels = copy.block.Pixels()) return {pixels, copy.width, copy.height, copy.width};
    const float wide = float(wanted.width) / wanted.part.w, high = float(wanted.height) / wanted.part.h;
    const bool narrow = wide > kEnlargedMuch && HasPlainRows(from.All(), wanted.part),
               low = !narrow && high > kEnlargedMuch && HasPlainColumns(from.All(), wanted.part);
    copy.width = narrow ? 1 : wanted.width, copy.height = low ? 1 : wanted.height;
    Picture picture =
        Picture::ViewOf(copy.block.Allocate(std::size_t(copy.width) * std::size_t(copy.height)), copy.width, copy.height);
    Resample(from, wanted.part, picture, picture.Area(), picture.Area());
    if (float sharper = Sharper(wanted.part, wanted.width, wanted.height); sharper > 0) Sharpen(picture, sharper);
    if (wanted.flipX)
        for (int y = 0; y < picture.Height(); ++y) std::reverse(picture.Row(y), picture.Row(y) + picture.Width());
    if (wanted.flipY)
        for (int y = 0; y < picture.Height() / 2; ++y)
            std::swap_ranges(picture.Row(y), picture.Row(y) + picture.Width(), picture.Row(picture.Height() - 1 - y));
    return picture;
}

bool ScaledCopies::IsFirst(const Wanted& wanted) {
    const std::size_t before = copies.size();
    EntryFor(wanted);
    return copies.size() > before;
}

float ScaledCopies::Sharper(const Rect& part, int width, int height) {
    const float enlarged = std::min(float(width) / part.w, float(height) / part.h);
    return enlarged > 1.15f ? enlarged - 0.7f : 0;
}

void ScaledCopies::Clear() { copies.clear(); }

}  // namespace Engine
