#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "rules/Farm.h"
#include "rules/Refusal.h"

class Dice;

// What players are given, and when they may ask for it.
namespace Rewards {

// The gift set for the player's level, or null.
const Net::Static::GiftData* FindGift(const Farm& farm, std::string_view id);
// One row by its weight, of those that the player's level allows; empty when there is none.
std::optional<Net::AuthResponse::Consum> Draw(const Farm& farm, Dice& dice, const std::vector<Net::Static::RewardElement>& rows);
std::optional<Net::AuthResponse::Consum> DrawGift(const Farm& farm, Dice& dice, std::string_view set);
// Those rows whose goods this farm makes by now, if they are enough to choose from; otherwise all that may be drawn.
std::vector<Net::Static::RewardElement> MadeHere(const Farm& farm, const std::vector<Net::Static::RewardElement>& rows,
                                                 std::size_t enough);

Refusal MayGetMyGift(const Farm& farm);
// The golden tree gives its coins once for each day.
Refusal MayGetGoldenTreeReward(const Farm& farm);

bool HasTheater(const Farm& farm);               // by his level
std::int64_t AdvTheaterCount(const Farm& farm);  // adverts a day
Refusal MayGetAdvTheaterReward(const Farm& farm);

}  // namespace Rewards

namespace ProjectUtils {

double RoundToDigits(double value, int digits);  // the first significant digits: 12345, 2 gives 12000
double GetCoinsMultiplierPerLevel(const Farm& farm);
std::int64_t GetCoinsWithCoinsMultiplierPerLevel(const Farm& farm, std::int64_t amount, double luckyCoinFactor = 1);
std::int64_t GetRubyWithLuckyCoinMultiplier(std::int64_t amount, double luckyCoinFactor);  // a multiple of 10

}  // namespace ProjectUtils
