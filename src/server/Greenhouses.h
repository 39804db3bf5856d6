#pragma once

#include "records/Greenhouse.h"
#include "rules/Farm.h"
#include "server/World.h"

namespace Server {

// The ratings of the heaviest vegetables. The neighbours take part: their vegetables grow by the same rules, and their skill
// is random but always the same for a rating, so nothing about them has to be stored.
namespace Greenhouses {

using Place = Net::AuthResponse::VegetablesRatingPlace;

// Catches up after the player's absence since `left`: vegetables have grown, and the hired helper has worked.
void ComeBack(World& world, OwnFarm& farm, std::int64_t left);

// A player's greenhouse as visitors see it: with the weight that its owner, last here at `left`, would find now.
std::shared_ptr<Net::AuthResponse::VegetablesGreenhouse> AsFound(const Farm& farm,
                                                                 const Net::AuthResponse::VegetablesGreenhouse& greenhouse,
                                                                 std::int64_t left);

// A neighbour's greenhouse as visitors see it. Its vegetable is calculated from the time; only the log of who has helped is
// stored.
std::shared_ptr<Net::AuthResponse::VegetablesGreenhouse> OfNeighbour(const Farm& farm,
                                                                     const Net::AuthResponse::VegetablesGreenhouse& greenhouse);

// The rating of a greenhouse: the player and neighbours who planted at the same time, heaviest first.
std::vector<Place> LocalPlaces(World& world, const Farm& farm, const Net::AuthResponse::VegetablesGreenhouse& greenhouse);
// The heaviest vegetables of a kind in a season. If the player's is not among them, it takes the last row.
std::vector<Place> SeasonPlaces(World& world, const Farm& farm, const std::string& kind, std::int64_t season);

// Enters a vegetable in the season's rating, where only the player's heaviest of its kind counts.
void CountForSeason(World& world, const Farm& farm, const Net::AuthResponse::VegetablesVegetable& vegetable);
// Enters vegetables that were growing when the last season ended in that season's rating, with their weight at its end.
void CountForLastSeason(World& world, const Farm& farm, std::int64_t left);
// AddLocalReward and AddSeasonRewards: the player can now collect the rewards for ratings that are finished.
void AddLocalReward(World& world, OwnFarm& farm, const Net::AuthResponse::VegetablesGreenhouse& greenhouse);
void AddSeasonRewards(World& world, OwnFarm& farm);

}  // namespace Greenhouses

}  // namespace Server
