#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "rules/Farm.h"
#include "rules/Refusal.h"

class Dice;

// Finding and counting buildings, their prices and limits.
namespace Buildings {

// Null when there is no building with that id.
std::shared_ptr<const Net::AuthResponse::Build> Find(const Net::AuthResponse::Player& player, std::int64_t id);
std::shared_ptr<Net::AuthResponse::Build> Find(Net::AuthResponse::Player& player, std::int64_t id);
// Requests contain a building's id and its kind. Refuses if there is no building with that id or if it is of another kind.
Refusal CheckKind(const std::shared_ptr<const Net::AuthResponse::Build>& build, std::string_view kind);

// Null when the configuration no longer has the building's kind or, for a building site, the kind that is being built. Such a
// building isn't shown and doesn't occupy its cells.
const Net::Static::BuildData* KindOf(const Farm& farm, const Net::AuthResponse::Build& build);

std::int64_t CountStanding(const Net::AuthResponse::Player& player, std::string_view kind);
// The same, including those under construction.
std::int64_t Count(const Net::AuthResponse::Player& player, std::string_view kind);

// The products that some kind of building makes, but none that stands on this farm.
std::vector<std::string> GetNonProducedProducts(const Farm& farm);

// The player's level from which buildings of the kind can be bought, repaired, cleared or unlocked.
std::int64_t NeededLevel(const Net::Static::BuildData& kind);

// The materials for finishing a building site of the kind when the player already has `finished` of that kind.
std::vector<Net::AuthResponse::Consum> SitePrices(const Net::Static::BuildData& kind, std::int64_t finished);

// Draws the rewards for removing such an object: a random amount for each row. Rows with a probability are included only by
// chance.
std::vector<Net::AuthResponse::Consum> DrawRemoveRewards(Dice& dice, const Net::Static::BuildData& kind);
// A fruit tree or bush can only be removed once it has withered.
Refusal MayRemoveFruitTree(const Farm& farm, const Net::AuthResponse::Build& build);

}  // namespace Buildings

namespace ProjectUtils {

// The price row for the next building of the kind. Null when the player's level or the number of buildings allows no more. With
// `afterCreating`, the row that applied to the building that was just created.
const Net::Static::BuildDataPrice* GetCurrentBuildingPrice(const Farm& farm, const Net::Static::BuildData& kind,
                                                           bool afterCreating = false);

// How many buildings of the kind the player may have at their level; -1: any number.
std::int64_t GetBuildingLimitMax(const Farm& farm, const Net::Static::BuildData& kind);

}  // namespace ProjectUtils
