#pragma once

#include <cstdint>
#include <vector>

#include "rules/Farm.h"
#include "rules/Refusal.h"

// The step to the next level.
namespace PlayerUtils {

// What the player's level says; beyond the cap the cap's row. Null when the configuration lacks it.
const Net::Static::LevelData* GetLevelData(const Farm& farm);
std::int64_t GetXpForUp(const Farm& farm);  // 0: there is nothing to reach

Refusal MayLevelUp(const Farm& farm);
// What the next level up brings. Some things are only ever given so many times.
std::vector<Net::AuthResponse::Consum> GetLevelRewards(const Farm& farm);
// Raises the level, takes the experience for it and returns the rewards, which are the caller's to give. At the cap the level
// stays.
std::vector<Net::AuthResponse::Consum> LevelUp(OwnFarm& farm);

}  // namespace PlayerUtils
