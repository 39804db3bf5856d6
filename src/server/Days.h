#pragma once

#include "records/Replies.h"
#include "rules/Farm.h"
#include "rules/Refusal.h"
#include "server/World.h"

namespace Server {

// The server's changes to a farm at a login and when a new day starts.
namespace Days {

void LogIn(World& world, Account& account, std::int64_t now);

// Starts the new day. Refuses when that has already happened since midnight; the refusal's data tell the seconds until the
// next midnight.
Refusal Start(World& world, Account& account, OwnFarm& farm, Requests::PlayerUpdateCountersAndTimersResponse& news);

}  // namespace Days

}  // namespace Server
