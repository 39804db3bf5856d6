#pragma once

#include <cstdint>

#include "server/World.h"

namespace Server {

// Farms that are there from the beginning, so that nobody is alone. Nobody plays them, and still they live.
namespace Neighbours {

bool Is(World& world, std::int64_t seq);
SqlNumbers All(World& world);

// What a visitor sees: whatever was ripe for a while has been sown again. The farm itself does not change.
void Sow(Net::AuthResponse::Player& shown, std::int64_t now);

// They ask their friends for things, and help those who ask them.
void Talk(World& world);
// They sell what they grow: half of it to everybody, half to their friends. What others sell for a fair price they buy.
void Sell(World& world);
void Buy(World& world);
// They put up what they were given, and now and then something of their own.
void Build(World& world);

}  // namespace Neighbours

}  // namespace Server
