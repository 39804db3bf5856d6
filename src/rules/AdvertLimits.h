#pragma once

#include <cstdint>

#include "rules/Farm.h"
#include "rules/Refusal.h"

// Adverts that help the player: each kind has its own count, and most a pause between two of them.
enum class Advert { OpenChest, Build, Produce, PierOrder, Theater, Mine, Submarine, Booster, Energy };

namespace AdvertLimits {

// By the player's level, the kind's limits, and all that he has watched today.
Refusal MayWatch(const Farm& farm, Advert kind);

struct Counters {
    std::int64_t OfKind, Timer, All;
};
Counters Watched(OwnFarm& farm, Advert kind);  // returns what they were before
void SetCounters(OwnFarm& farm, Advert kind, const Counters& counters);

// How many there may be; players who have paid before have their own numbers.
std::int64_t Limit(const Farm& farm, Advert kind);
std::int64_t Pause(const Farm& farm, Advert kind);  // seconds

void StartDay(OwnFarm& farm);

}  // namespace AdvertLimits
