#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "records/Social.h"
#include "rules/Farm.h"
#include "server/World.h"

namespace Server {

// Gifts by mail. A letter waits until the player takes what is in it, or until it expires.
namespace Letters {

// Whether there is a product or building of that name. Letters with anything else are held back until there is.
bool CanBring(const Net::Static::Static& config, std::string_view goods);
// Stores a letter for the player `seq`, and gives it an id.
void Send(World& world, std::int64_t seq, Net::AuthResponse::GiftMail letter);
// Sends the gift of a friend who answers the player's chat message `mid`. Gifts for the same message go into one letter,
// until the game has been told of that letter.
void AddTo(World& world, std::int64_t seq, std::int64_t mid, const Net::AuthResponse::GiftMailReward& reward);
// Marks the player's letters as told to the game. A season pass in them becomes valid now.
void MarkTold(World& world, OwnFarm& farm);
std::int64_t Count(World& world, std::int64_t seq);
// All letters that are waiting, oldest first.
SharedList<Net::AuthResponse::GiftMail> Of(World& world, const Net::AuthResponse::Player& player);
// Whether the player has the pass of that season, or a letter with it is waiting.
bool HasSeasonPass(World& world, const Net::AuthResponse::Player& player, std::string_view season);
// Removes a letter and returns it. Empty when the player has no such letter.
std::optional<Net::AuthResponse::GiftMail> Take(World& world, const Net::AuthResponse::Player& player, std::string_view id);

// The content of a letter from `giver`: goods, or the pass of a season.
Net::AuthResponse::GiftMailReward From(const Net::AuthResponse::Player& giver, std::optional<Net::AuthResponse::Consum> gift,
                                       std::string season = {});
// The expiration time of a letter that is sent now.
Net::AuthResponse::Timer Lasting(const World& world);

void DeleteExpired(World& world);

}  // namespace Letters

}  // namespace Server
