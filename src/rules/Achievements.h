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

// Long counters with a few levels each. What counts them stands in rules/Tasks.cpp; the counts never begin anew.
namespace AchievementUtils {

// Null until something was counted.
const Net::AuthResponse::Achiev* Find(const Farm& farm, std::string_view id);
// What is still to be reached; of a finished one its last level. Null when it has none.
const Net::AuthResponse::Level* LevelOf(const Net::Static::AchievData& data, const Net::AuthResponse::Achiev* achiev);
// A level is reached, and its reward waits.
bool IsRewardAvailable(const Farm& farm, std::string_view id);

}  // namespace AchievementUtils
