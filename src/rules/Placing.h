#pragma once

#include <memory>

#include "records/Consum.h"
#include "rules/Farm.h"
#include "rules/Refusal.h"

// Buying, placing and moving buildings. Positions are cells in the data frame (game/map/Cell.h). A building covers Width cells
// along x and Height cells along y, starting at its position.
namespace Placing {

using Net::AuthResponse::Build;
using Net::Static::BuildData;

// ---- land

// Whether the player can build in the region.
bool IsUsable(const Farm& farm, const Net::Static::RegionData& region);
// The cells where the submarine's finds are put. Nothing else can be placed there.
struct Tile {
    std::int64_t x, y;
};
inline constexpr Tile kSubmarineDropTiles[] = {{56, 8}, {57, 8}, {58, 8}, {59, 8}, {56, 12}, {57, 12}, {58, 12}};
// Whether all the cells are usable land and free. The building with the id `own` is ignored, so that it can overlap its old
// position.
Refusal MayStand(const Farm& farm, const BuildData& kind, std::int64_t x, std::int64_t y, std::int64_t own = 0);

// ---- new buildings

// How the player gets another building of a kind: from storage, or for a price.
struct Offer {
    bool Stored = false;
    Net::AuthResponse::Consum Price;  // when stored: one unit of the kind itself
    std::int64_t Duration = 0;        // seconds of construction; below 1 the building is ready immediately
};
// Refuses if the player can't get another one, otherwise sets `offer`. Doesn't check whether the player can pay.
Refusal MayBuy(const Farm& farm, const BuildData& kind, Offer& offer);
// Creates the building, or a building site for it, and its slots. They get consecutive ids, the building first.
std::shared_ptr<Build> Make(OwnFarm& farm, const BuildData& kind, std::int64_t duration, std::int64_t x, std::int64_t y);

// ---- existing buildings

Refusal MayMove(const Farm& farm, const Build& build, std::int64_t x, std::int64_t y);

}  // namespace Placing
