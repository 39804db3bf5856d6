#pragma once

#include <cstdint>
#include <string_view>

#include "records/Consum.h"
#include "records/Custom.h"
#include "rules/Farm.h"

// The ruby cave is rented for thirty days, for coins or for real money. Both rents may run at once, and each pays once a day.
namespace CaveUtils {

// A rent begins with the day on which it was paid, so its last day is a whole one.
struct Rent {
    Custom Started, Rewarded;  // the day of its beginning, and the last day that it paid for
    std::string_view Daily;    // the constant that says how many rubies
};
inline constexpr Rent kSoft{Custom::CaveCoinsTimer, Custom::CaveCoinsRewardTimer, "caveCoinsReward"};
inline constexpr Rent kHard{Custom::CaveValuteTimer, Custom::CaveValuteRewardTimer, "caveValuteReward"};

Net::AuthResponse::Timer TimerOf(const Farm& farm, const Rent& rent);
bool IsActive(const Farm& farm, const Rent& rent);
bool IsActive(const Farm& farm);  // either of them
bool IsRewardDue(const Farm& farm, const Rent& rent);
bool IsRewardDue(const Farm& farm);

std::int64_t SoftPrice(const Farm& farm);  // in coins; 0 when the player's level has none

}  // namespace CaveUtils
