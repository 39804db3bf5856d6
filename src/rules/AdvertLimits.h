#pragma once

#include <cstdint>

#include "rules/Farm.h"
#include "rules/Refusal.h"

// Adverts that the player can watch for a benefit. Each kind has its own limit, and most have a minimum pause between two
// adverts.
enum class Advert { OpenChest, Build, Produce, PierOrder, Theater, Mine, Submarine, Booster, Energy };

namespace AdvertLimits {

// Checks the player's level, the limits of this kind, and the daily limit for all kinds together.
Refusal MayWatch(const Farm& farm, Advert kind);

struct Counters {
    std::int64_t OfKind, Timer, All;
};
// Counts a watched advert and starts the pause. Returns the counters from before, so that SetCounters can take it back.
Counters CountWatched(OwnFarm& farm, Advert kind);
void SetCounters(OwnFarm& farm, Advert kind, const Counters& counters);

// The maximum number. Some limits are different for players who have ever paid.
std::int64_t Limit(const Farm& farm, Advert kind);
std::int64_t Pause(const Farm& farm, Advert kind);  // seconds

void StartDay(OwnFarm& farm);

}  // namespace AdvertLimits
