#pragma once

#include <cstdint>

#include "server/World.h"

namespace Server {

// Farms that exist from the start and belong to no player, so that new players have somebody to meet. The server acts for
// them.
namespace Neighbours {

bool Is(World& world, std::int64_t seq);
SqlNumbers All(World& world);

// Prepares the copy of a neighbour's farm that a visitor gets: crops that have been ripe for a while are shown growing again.
void Sow(Net::AuthResponse::Player& shown, std::int64_t now);

// Neighbours ask in the chat for products, and give their friends what they ask for.
void Talk(World& world);
// Neighbours offer their products on their stalls, alternately to friends only and to everybody.
void Sell(World& world);
// Neighbours buy some of what players offer at a fair price.
void Buy(World& world);
// Neighbours place the decorations that players gave them, and now and then one of their own.
void Build(World& world);

}  // namespace Neighbours

}  // namespace Server
