#pragma once

#include "records/Greenhouse.h"
#include "rules/Farm.h"
#include "server/World.h"

namespace Server {

// The greenhouse contest between players. Rivals are the neighbours, whose vegetables grow by the same rules; how good each is at
// it follows from the contest's number, so nothing of them is kept.
namespace Greenhouses {

using Place = Net::AuthResponse::VegetablesRatingPlace;

// The player was away: his vegetables have grown, and his helper has worked.
void ComeBack(World& world, OwnFarm& farm, std::int64_t left);

// As visitors see it: as heavy as its owner would find it now.
std::shared_ptr<Net::AuthResponse::VegetablesGreenhouse> AsFound(const Farm& farm,
                                                                 const Net::AuthResponse::VegetablesGreenhouse& greenhouse,
                                                                 std::int64_t left);

// Nobody plays the neighbours, yet something always grows there. Only who has helped them is kept.
std::shared_ptr<Net::AuthResponse::VegetablesGreenhouse> OfNeighbour(const Farm& farm,
                                                                     const Net::AuthResponse::VegetablesGreenhouse& greenhouse);

// Everybody who planted with him, the heaviest first.
std::vector<Place> LocalPlaces(World& world, const Farm& farm, const Net::AuthResponse::VegetablesGreenhouse& greenhouse);
// The heaviest of a kind in a season. When he is not among them, the player takes the last row.
std::vector<Place> SeasonPlaces(World& world, const Farm& farm, const std::string& kind, std::int64_t season);

// Only the heaviest counts.
void CountForSeason(World& world, const Farm& farm, const Net::AuthResponse::VegetablesVegetable& vegetable);
// What has grown on from the last season into this one: by its weight at that season's end.
void CountForLastSeason(World& world, const Farm& farm, std::int64_t left);
// What places have brought is put to the rewards that wait for the player.
void FileLocalResult(World& world, OwnFarm& farm, const Net::AuthResponse::VegetablesGreenhouse& greenhouse);
void FileSeasonResults(World& world, OwnFarm& farm);

}  // namespace Greenhouses

}  // namespace Server
