#pragma once

#include <cstdint>

#include "rules/Farm.h"

inline constexpr std::int64_t kDay = 86400;  // seconds

namespace ProjectUtils {
inline std::int64_t GetDayBegin(std::int64_t seconds) { return seconds / kDay * kDay; }
}  // namespace ProjectUtils

namespace Days {

// Starts a new day for the player: resets the daily counters and limits, and sets the weather of the greenhouses.
void Start(OwnFarm& farm);

}  // namespace Days
