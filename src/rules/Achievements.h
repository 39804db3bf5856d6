#pragma once

#include <string_view>

#include "rules/Farm.h"

namespace Net::AuthResponse {
struct Achiev;
struct Level;
}  // namespace Net::AuthResponse
namespace Net::Static {
struct AchievData;
}

// Achievements: counters with a few levels each, which are never reset. rules/Tasks.cpp counts them.
namespace AchievementUtils {

// Null until something has been counted for it.
const Net::AuthResponse::Achiev* Find(const Farm& farm, std::string_view id);
// The next level to reach, or the last one if the achievement is complete. Null when it has no levels.
const Net::AuthResponse::Level* LevelOf(const Net::Static::AchievData& data, const Net::AuthResponse::Achiev* achiev);
// Whether the player has reached a level and not taken its reward yet.
bool IsRewardAvailable(const Farm& farm, std::string_view id);

}  // namespace AchievementUtils
