#pragma once

#include <memory>

#include "records/Consum.h"
#include "rules/Farm.h"
#include "rules/Refusal.h"

// What may be built, where it may stand, and how buildings come, move and go. Places are cells of the data frame; a building
// covers its width along x and its height along y from there.
namespace Placing {

using Net::AuthResponse::Build;
using Net::Static::BuildData;

// ---- land

// The player may build on the region.
bool IsUsable(const Farm& farm, const Net::Static::RegionData& region);
// Here the submarine's finds wash ashore; nothing else may stand there.
struct Tile {
    std::int64_t x, y;
};
inline constexpr Tile kSubmarineDropTiles[] = {{56, 8}, {57, 8}, {58, 8}, {59, 8}, {56, 12}, {57, 12}, {58, 12}};
// All cells are usable land and nobody stands there but, perhaps, the building `own`.
Refusal MayStand(const Farm& farm, const BuildData& kind, std::int64_t x, std::int64_t y, std::int64_t own = 0);

// ---- new buildings

// How the player gets one more of a kind: from storage, or for a price.
struct Offer {
    bool Stored = false;
    Net::AuthResponse::Consum Price;  // one of the kind when it is stored
    std::int64_t Duration = 0;        // of its construction; below 1 it stands at once
};
// Why the player gets no more of the kind, or the offer. Whether he can pay is another question.
Refusal MayBuy(const Farm& farm, const BuildData& kind, Offer& offer);
// Makes the building, or its site, with its slots. Their ids follow each other, the building's first.
std::shared_ptr<Build> Make(OwnFarm& farm, const BuildData& kind, std::int64_t duration, std::int64_t x, std::int64_t y);

// ---- those that stand

Refusal MayMove(const Farm& farm, const Build& build, std::int64_t x, std::int64_t y);

}  // namespace Placing
