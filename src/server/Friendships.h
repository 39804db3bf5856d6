#pragma once

#include <cstdint>

#include "records/Social.h"
#include "server/World.h"

namespace Server {

// Who knows whom. A friend leaves a present on his farm every few days, for each of his friends.
namespace Friendships {

bool Are(World& world, std::int64_t seq, std::int64_t other);
SqlNumbers Of(World& world, std::int64_t seq);
std::int64_t Count(World& world, std::int64_t seq);
void Begin(World& world, std::int64_t seq, std::int64_t other);
bool End(World& world, std::int64_t seq, std::int64_t other);  // false when there was none

// All that a player sees of the others: friends, requests both ways, and some whom he may like to meet.
Net::AuthResponse::Friends Lists(World& world, std::int64_t seq);
// Another player as he looks in such a list; null when there is none.
std::shared_ptr<Net::AuthResponse::Friend> Look(World& world, std::int64_t seq, std::int64_t other);

// The present of a friend, once; false when none waits.
bool TakePresent(World& world, std::int64_t seq, std::int64_t other);

// Somebody would like to be his friend.
void BeAsked(World& world, std::int64_t seq, std::int64_t sender);
// Now and then one of the neighbours would like to be the player's friend.
void BeAskedByNeighbour(World& world, const Account& account);

void ForgetLapsedRequests(World& world);

}  // namespace Friendships

}  // namespace Server
