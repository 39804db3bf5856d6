#pragma once

#include <functional>

#include "server/World.h"

namespace Server {

// What players share stays in tables, but the game gets it as a part of the player's record. Each feature has a row here
// (Shared.cpp).

// Fills those parts in, from the tables: at a login, and for whoever looks at a whole record.
void FillIn(World& world, Net::AuthResponse::Player& player);

// Does what is to be done once in a while, by one server of all that share the tables. Each in a transaction of its own. `rescue`
// is asked to bring back a farm that cannot be read, so that the chore can be done the next time.
void DoChores(World& world, const std::function<void(std::int64_t seq)>& rescue);

}  // namespace Server
