#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "rules/Farm.h"
#include "rules/Refusal.h"

class Dice;

// Prices and numbers of buildings.
namespace Buildings {

// Null without a building of that id.
std::shared_ptr<const Net::AuthResponse::Build> Find(const Net::AuthResponse::Player& player, std::int64_t id);
std::shared_ptr<Net::AuthResponse::Build> Find(Net::AuthResponse::Player& player, std::int64_t id);
// Requests name a building by its id and its kind, and both must be right.
Refusal MayBeMeant(const std::shared_ptr<const Net::AuthResponse::Build>& build, std::string_view kind);

// Null when the tables have it no longer, or what it is the site of: then its place is free, and it is nowhere to be seen.
const Net::Static::BuildData* KindOf(const Farm& farm, const Net::AuthResponse::Build& build);

std::int64_t CountStanding(const Net::AuthResponse::Player& player, std::string_view kind);
// Those under construction included.
std::int64_t Count(const Net::AuthResponse::Player& player, std::string_view kind);

// What is made on farms, but on this one by nobody yet.
std::vector<std::string> NonProduced(const Farm& farm);

// The level from which things of the kind can be bought, repaired, cleared or unlocked.
std::int64_t NeededLevel(const Net::Static::BuildData& kind);

// Materials that finish a site of the kind when so many are finished already.
std::vector<Net::AuthResponse::Consum> SitePrices(const Net::Static::BuildData& kind, std::int64_t finished);

// What the removal of such an object brings: an amount from the range of each row; rows with a probability come only sometimes.
std::vector<Net::AuthResponse::Consum> DrawRemoveRewards(Dice& dice, const Net::Static::BuildData& kind);
// A fruit tree or bush can be cleared away when it bears no more.
Refusal MayRemoveFruitTree(const Farm& farm, const Net::AuthResponse::Build& build);

}  // namespace Buildings

namespace ProjectUtils {

// The price row by which the next building of the kind is bought; null when the player's level or the number of buildings allows
// no more. Right after one was created, `afterCreating` returns the row that it was bought by.
const Net::Static::BuildDataPrice* GetCurrentBuildingPrice(const Farm& farm, const Net::Static::BuildData& kind,
                                                           bool afterCreating = false);

// How many buildings of the kind the player's level allows.
std::int64_t GetBuildingLimitMax(const Farm& farm, const Net::Static::BuildData& kind);

}  // namespace ProjectUtils
