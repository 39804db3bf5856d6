#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Lookup.h"
#include "rules/Farm.h"
#include "server/World.h"

namespace Server {

// A player's opponent in a contest: another player or a neighbour. The neighbours' results are calculated from the time and
// the contest's number, so nothing about them is stored.
struct Rival {
    std::int64_t Seq = 0;
    std::string Uid, Name;
    std::int64_t Score = 0;    // 0 for neighbours
    std::int64_t LeftOut = 0;  // better players who are not in the list; put it into Place, and Rank counts them
};

namespace Rivals {

std::vector<Rival> Neighbours(World& world);
std::vector<Rival> Draw(World& world, Dice& dice, std::size_t count);  // `count` neighbours at random
// The best twenty players of a round in the table `rating`, and the player of `farm`. Without a row there, that player has
// `ownScore`, or is left out if it is empty.
std::vector<Rival> Players(World& world, const Farm& farm, std::string_view kind, std::int64_t round,
                           std::optional<std::int64_t> ownScore = {});

// The reward for a place: the content of the gift set `gifts`1, `gifts`2 ...
std::vector<Net::AuthResponse::Consum> RewardOf(const Farm& farm, std::string_view gifts, std::int64_t place);

// These work on lists of records with Uid, Score and Place. Rank sorts by Score, best first, and numbers the places. A Place that
// was set before is added: see Rival::LeftOut.
template <class Place>
void Rank(std::vector<Place>& places) {
    std::ranges::stable_sort(places, std::ranges::greater(), &Place::Score);
    for (std::size_t i = 0; i < places.size(); ++i) places[i].Place += std::int64_t(i) + 1;
}
template <class Place>
const Place* PlaceOf(const std::vector<Place>& places, std::string_view uid) {
    return FindBy(places, &Place::Uid, uid);
}
// Keeps the best `rows` places. If the player `uid` is ranked below them, their place replaces the last one.
template <class Place>
void KeepBest(std::vector<Place>& places, std::size_t rows, std::string_view uid) {
    if (places.size() <= rows) return;
    if (const Place* own = PlaceOf(places, uid); own && own->Place > std::int64_t(rows)) places[rows - 1] = Place(*own);
    places.resize(rows);
}

}  // namespace Rivals

}  // namespace Server
