#pragma once

#include <cstdint>
#include <optional>

#include "records/Social.h"
#include "rules/Days.h"
#include "server/World.h"

namespace Server {

// The talk among friends: everybody hears his friends and himself.
namespace Chat {

using Net::ChatMessage::ChatMessage;

inline constexpr std::int64_t kLasts = kDay;  // seconds, for each message

// What somebody may still see, oldest first.
SharedList<ChatMessage> NewerThan(World& world, std::int64_t seq, std::int64_t id);
std::optional<ChatMessage> Find(World& world, std::int64_t id, bool alsoLapsed = false);
// Tells all friends; returns its id.
std::int64_t Send(World& world, std::int64_t seq, const Net::ChatMessage::Message& message);
// A unit for who has asked, by mail. Returns how many are still open; none when there is nothing left to give.
std::optional<std::int64_t> GiveOne(World& world, const ChatMessage& request, const Net::AuthResponse::Player& giver);

void ForgetOld(World& world);

}  // namespace Chat

}  // namespace Server
