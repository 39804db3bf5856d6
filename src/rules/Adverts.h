#pragma once

#include <cstdint>

#include "rules/Farm.h"
#include "rules/Refusal.h"

// Adverts that help the player: each kind has its own count, and most a pause between two of them.
enum class Advert { OpenChest, Build, Produce, PierOrder, Theater, Mine, Submarine, Booster, Energy };

namespace ProjectUtils {

// By the player's level, the kind's limits, and all that he has watched today.
Refusal MayWatch(const Farm& farm, Advert kind);

struct AdvertCounters {
    std::int64_t OfKind, Timer, All;
};
AdvertCounters Watched(OwnFarm& farm, Advert kind);  // returns what they were before
void SetAdvertCounters(OwnFarm& farm, Advert kind, const AdvertCounters& counters);

// How many there may be; players who have paid before have their own numbers.
std::int64_t GetAdvertLimit(const Farm& farm, Advert kind);
std::int64_t GetAdvertPause(const Farm& farm, Advert kind);  // seconds

void StartDayOfAdverts(OwnFarm& farm);

}  // namespace ProjectUtils
