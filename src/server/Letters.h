#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "records/Social.h"
#include "rules/Farm.h"
#include "server/World.h"

namespace Server {

// Gifts by mail. A letter waits until its addressee takes what is in it, or until it expires.
namespace Letters {

// The tables have what a letter is to bring. Others wait until they do.
bool CanBring(const Net::Static::Static& config, std::string_view goods);
// Its id is made here.
void Send(World& world, std::int64_t seq, Net::AuthResponse::GiftMail letter);
// A present from a friend who answers the message `mid`. What the player has not heard of yet comes as one letter.
void AddTo(World& world, std::int64_t seq, std::int64_t mid, const Net::AuthResponse::GiftMailReward& reward);
// The player hears now of all that wait for him. A season's pass counts from this moment.
void MarkTold(World& world, OwnFarm& farm);
std::int64_t Count(World& world, std::int64_t seq);
// All that wait for him, oldest first.
SharedList<Net::AuthResponse::GiftMail> Of(World& world, const Net::AuthResponse::Player& player);
// The player has the pass of that season, or a letter brings it.
bool HasSeasonPass(World& world, const Net::AuthResponse::Player& player, std::string_view season);
// Hands one out, once; null when he has no such letter.
std::optional<Net::AuthResponse::GiftMail> Take(World& world, const Net::AuthResponse::Player& player, std::string_view id);

// What a player gives; whoever has no name yet is called by his farm's number.
Net::AuthResponse::GiftMailReward From(const Net::AuthResponse::Player& giver, std::optional<Net::AuthResponse::Consum> gift,
                                       std::string season = {});
// Until when a letter from another player waits.
Net::AuthResponse::Timer Lasting(const World& world);

void ThrowAwayExpired(World& world);

}  // namespace Letters

}  // namespace Server
