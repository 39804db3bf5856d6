#pragma once

#include "rules/Farm.h"

namespace SeasonUtils {

// The running season for the player's level: the earliest to begin; null between seasons.
const Net::Static::SeasonData* GetActiveSeasonData(const Farm& farm);

// The season that the player takes part in is the running one.
bool IsPlayerSeasonActive(const Farm& farm);

}  // namespace SeasonUtils
