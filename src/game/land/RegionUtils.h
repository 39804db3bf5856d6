#pragma once

#include "base/Vector.h"
#include "game/core/Callback.h"
#include "rules/Regions.h"

// Buys land: asks the server, and only then takes the price and changes the map.
namespace RegionUtils {

// Pays parts of a region's price. If the player lacks something, a window first offers to buy it. `from` is the place of the
// action on the screen (How::From). `answered` is called exactly once, also after a refusal.
void Unlock(const Region& region, Parts parts, Vec3 from, Callback<> answered);

// Call it when both parts are paid. Removes the signs from the region, and gives everything else there to the player.
void UnlockRegion(const Region& region);

}  // namespace RegionUtils
