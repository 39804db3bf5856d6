#pragma once

#include <cstdint>
#include <optional>

#include "records/Social.h"
#include "rules/Days.h"
#include "server/World.h"

namespace Server {

// The chat. A player sees the messages of their friends and their own.
namespace Chat {

using Net::ChatMessage::ChatMessage;

inline constexpr std::int64_t kLasts = kDay;  // seconds until a message expires

// The messages after message `id` that player `seq` may see, oldest first; at most the newest 60.
SharedList<ChatMessage> NewerThan(World& world, std::int64_t seq, std::int64_t id);
std::optional<ChatMessage> Find(World& world, std::int64_t id, bool alsoExpired = false);
// Stores the message and notifies friends who are playing. Returns its id.
std::int64_t Send(World& world, std::int64_t seq, const Net::ChatMessage::Message& message);
// Sends one unit of the requested product by mail to the player who asked. Returns how many units are still missing, or
// nothing when there were none left to give. The caller takes the unit from the giver.
std::optional<std::int64_t> GiveOne(World& world, const ChatMessage& request, const Net::AuthResponse::Player& giver);

void DeleteExpired(World& world);

}  // namespace Chat

}  // namespace Server
