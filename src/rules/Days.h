#pragma once

#include <cstdint>

#include "rules/Farm.h"

inline constexpr std::int64_t kDay = 86400;  // seconds

namespace ProjectUtils {
inline std::int64_t GetDayBegin(std::int64_t seconds) { return seconds / kDay * kDay; }
}  // namespace ProjectUtils

namespace Days {

// Midnight has passed: the day's counters begin anew and the day's limits are full again.
void Start(OwnFarm& farm);

}  // namespace Days
