#include "engine/draw/ScaledCopies.h"

#include <bit>

#include "engine/draw/Blit.h"
#include "engine/draw/SpriteData.h"

namespace {

constexpr std::size_t kMostBytes = 96u << 20;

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
    Picture picture;
    unsigned lastUsed = 0;
};
struct State {
    std::unordered_map<ScaledCopies::Wanted, Copy, WantedHash> copies;
    std::size_t bytes = 0;
    unsigned frame = 0;
} state;

std::size_t BytesOf(const Copy& copy) { return std::size_t(copy.picture.Width()) * std::size_t(copy.picture.Height()) * 4 + 200; }

}  // namespace

Pixels ScaledCopies::Get(const Wanted& wanted, Pixels from) {
    auto [at, isNew] = state.copies.try_emplace(wanted);
    Copy& copy = at->second;
    copy.lastUsed = state.frame;
    if (!isNew) return copy.picture;
    Picture& picture = copy.picture;
    picture.Resize(wanted.width, wanted.height);
    Resample(from, wanted.part, picture, picture.Area(), picture.Area());
    if (float enlarged = float(wanted.width) / std::max(1.0f, wanted.part.w); enlarged > 1.15f) Sharpen(picture, enlarged - 0.7f);
    PackWasRead(wanted.part.w * wanted.part.h);
    if (wanted.flipX)
        for (int y = 0; y < wanted.height; ++y) std::reverse(picture.Row(y), picture.Row(y) + wanted.width);
    if (wanted.flipY)
        for (int y = 0; y < wanted.height / 2; ++y)
            std::swap_ranges(picture.Row(y), picture.Row(y) + wanted.width, picture.Row(wanted.height - 1 - y));
    state.bytes += BytesOf(copy);
    return picture;
}

void ScaledCopies::Tidy() {
    ++state.frame;
    if (state.bytes < kMostBytes) return;
    std::vector<unsigned> ages;
    for (auto& [wanted, copy] : state.copies) ages.push_back(copy.lastUsed);
    auto middle = ages.begin() + std::ptrdiff_t(ages.size() / 2);
    std::nth_element(ages.begin(), middle, ages.end());
    unsigned oldest = std::min(*middle, state.frame - 2);  // what the last frame showed stays
    for (auto at = state.copies.begin(); at != state.copies.end();) {
        if (at->second.lastUsed > oldest) {
            ++at;
        } else {
            state.bytes -= BytesOf(at->second);
            at = state.copies.erase(at);
        }
    }
}

void ScaledCopies::Clear() { state.copies.clear(), state.bytes = 0; }
