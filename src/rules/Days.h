#pragma once

#include <cstdint>

#include "rules/Farm.h"

namespace ProjectUtils {

inline constexpr std::int64_t kDay = 86400;
inline std::int64_t GetDayBegin(std::int64_t seconds) { return seconds / kDay * kDay; }

// Midnight has passed: the day's counters begin anew and the day's limits are full again.
void StartDay(OwnFarm& farm);

}  // namespace ProjectUtils
