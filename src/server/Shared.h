#pragma once

#include <functional>

#include "server/World.h"

namespace Server {

// Friends, letters and offers are stored in tables of their own, but the game gets them as parts of the player's record. Each
// feature has a row for that in Shared.cpp.

// Fills in those parts of a record from the tables.
void FillIn(World& world, Net::AuthResponse::Player& player);

// Does the regular chores that are due, each in a transaction of its own. If servers share a database, only one of them does
// each chore. `rescue` has to restore a farm that cannot be read, so that the chore succeeds the next time.
void DoChores(World& world, const std::function<void(std::int64_t seq)>& rescue);

}  // namespace Server
