#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "base/Lookup.h"
#include "rules/Farm.h"
#include "server/World.h"

namespace Server {

// Who competes with a player: others who play, and the neighbours, whose results follow from the clock and the contest's number,
// so that nothing of them is kept.
struct Rival {
    std::int64_t Seq = 0;
    std::string Uid, Name;
    std::int64_t Score = 0;  // of players
};

namespace Rivals {

std::vector<Rival> Neighbours(World& world);
std::vector<Rival> Draw(World& world, Dice& dice, std::size_t count);  // some of them
// The best twenty in the table of ratings, and the player himself when he is there.
std::vector<Rival> Players(World& world, const Farm& farm, std::string_view kind, std::int64_t round);

// What the gift set `gifts`1, `gifts`2 ... has for a place.
std::vector<Net::AuthResponse::Consum> RewardOf(const Farm& farm, std::string_view gifts, std::int64_t place);

// Lists of records with Uid, Score and Place.
template <class Place>
void Rank(std::vector<Place>& places) {
    std::ranges::stable_sort(places, std::ranges::greater(), &Place::Score);
    for (std::size_t i = 0; i < places.size(); ++i) places[i].Place = std::int64_t(i) + 1;
}
template <class Place>
const Place* PlaceOf(const std::vector<Place>& places, std::string_view uid) {
    return FindBy(places, &Place::Uid, uid);
}
// So many rows. When he is not among them, the player takes the last.
template <class Place>
void KeepBest(std::vector<Place>& places, std::size_t rows, std::string_view uid) {
    if (places.size() <= rows) return;
    if (const Place* own = PlaceOf(places, uid); own && own->Place > std::int64_t(rows)) places[rows - 1] = Place(*own);
    places.resize(rows);
}

}  // namespace Rivals

}  // namespace Server
