#pragma once

#include "records/Replies.h"
#include "rules/Farm.h"
#include "rules/Refusal.h"
#include "server/World.h"

namespace Server {

// What a new day and a new login bring, beside what the game works out by itself.
namespace Days {

void LogIn(World& world, Account& account, std::int64_t now);

// The first request after midnight starts the day; any other is refused with the seconds until the next.
Refusal Start(World& world, Account& account, OwnFarm& farm, Requests::PlayerUpdateCountersAndTimersResponse& news);

}  // namespace Days

}  // namespace Server
