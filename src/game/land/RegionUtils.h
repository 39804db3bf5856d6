#pragma once

#include "base/Vector.h"
#include "game/core/Callback.h"
#include "rules/Regions.h"

// Buys land: asks the server, and only then takes the price and changes the map.
namespace RegionUtils {

// Pays parts of a region's price. If the player lacks something, a window first offers to buy it. `from` is a point on the
// screen, from which signs of progress fly to the tasks. `answered` is called exactly once, however it ends.
void Unlock(const Region& region, Parts parts, Vec3 from, Callback<> answered);

// For when both parts are paid: removes the signs from the map, and gives everything else there to the player.
void UnlockRegion(const Region& region);

}  // namespace RegionUtils
