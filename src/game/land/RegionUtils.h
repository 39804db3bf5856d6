#pragma once

#include "base/Vector.h"
#include "game/core/Callback.h"
#include "rules/Regions.h"

// Buying land, as the game does it: it asks the server, and only then takes the price and changes the map.
namespace RegionUtils {

// Pays parts of a region's price. Who lacks something is offered to buy it first. `from` is a place on the screen, from which
// the tasks' signs fly. `answered` is called, once, on every way out.
void Unlock(const Region& region, Parts parts, Vec3 from, Callback<> answered);

// Both parts are paid: the signs go, everything else there is the player's.
void UnlockRegion(const Region& region);

}  // namespace RegionUtils
