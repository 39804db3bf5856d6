#pragma once

#include <cstdint>
#include <string_view>

#include "records/Consum.h"
#include "records/Custom.h"
#include "rules/Farm.h"

// The ruby cave can be rented for thirty days, for coins or for real money. Both rents can run at the same time. Each gives
// rubies once a day.
namespace CaveUtils {

// A rent starts at the beginning of the day on which it was paid, so that all its days are whole days.
struct Rent {
    Custom Started, Rewarded;  // the day on which it started, and the last day for which the player took the rubies
    std::string_view Daily;    // the constant with the number of rubies a day
};
inline constexpr Rent kSoft{Custom::CaveCoinsTimer, Custom::CaveCoinsRewardTimer, "caveCoinsReward"};
inline constexpr Rent kHard{Custom::CaveValuteTimer, Custom::CaveValuteRewardTimer, "caveValuteReward"};

Net::AuthResponse::Timer TimerOf(const Farm& farm, const Rent& rent);
bool IsActive(const Farm& farm, const Rent& rent);
bool IsActive(const Farm& farm);  // at least one of the two rents
bool IsRewardDue(const Farm& farm, const Rent& rent);
bool IsRewardDue(const Farm& farm);

std::int64_t SoftPrice(const Farm& farm);  // coins; 0 when there is no such rent at the player's level

}  // namespace CaveUtils
