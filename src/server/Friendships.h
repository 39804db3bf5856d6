#pragma once

#include <cstdint>

#include "records/Social.h"
#include "server/World.h"

namespace Server {

// Friends and friend requests. Every few days a player finds a present on each friend's farm.
namespace Friendships {

bool Are(World& world, std::int64_t seq, std::int64_t other);
SqlNumbers Of(World& world, std::int64_t seq);
std::int64_t Count(World& world, std::int64_t seq);
void Begin(World& world, std::int64_t seq, std::int64_t other);
bool End(World& world, std::int64_t seq, std::int64_t other);  // false when they were not friends

// Everything that the friends panel lists: friends, requests in both directions, and suggestions.
Net::AuthResponse::Friends Lists(World& world, std::int64_t seq);
// The entry of a single player for such a list. Null when there is no such player.
std::shared_ptr<Net::AuthResponse::Friend> EntryOf(World& world, std::int64_t seq, std::int64_t other);

// Notes that the player takes the present on a friend's farm. False when there is none yet.
bool TakePresent(World& world, std::int64_t seq, std::int64_t other);

// Stores a friend request from `sender` to `seq`.
void AddRequest(World& world, std::int64_t seq, std::int64_t sender);
// Sends the player a friend request from a neighbour. False when they have some friends or an open request already.
bool AddRequestFromNeighbour(World& world, const Account& account);

void DeleteExpiredRequests(World& world);

}  // namespace Friendships

}  // namespace Server
