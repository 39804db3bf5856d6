#pragma once

#include <cstdint>
#include <vector>

#include "rules/Farm.h"
#include "rules/Refusal.h"

// Reaching the next level.
namespace PlayerUtils {

// The configuration's row for the player's level; above the level cap, the cap's row. Null when there is no such row.
const Net::Static::LevelData* GetLevelData(const Farm& farm);
std::int64_t GetXpForUp(const Farm& farm);  // experience needed for the next level; 0: there is none

Refusal MayLevelUp(const Farm& farm);
// The rewards for reaching the next level. Each is limited to what the product's MaxDrop still allows.
std::vector<Net::AuthResponse::Consum> GetLevelRewards(const Farm& farm);
// Raises the level, takes the experience for it and returns the rewards, which the caller gives to the player. At the level cap
// the level stays the same, but the rewards are paid again.
std::vector<Net::AuthResponse::Consum> LevelUp(OwnFarm& farm);

}  // namespace PlayerUtils
