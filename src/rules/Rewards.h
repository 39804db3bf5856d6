#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "rules/Farm.h"
#include "rules/Refusal.h"

class Dice;

// Gifts and random rewards, and when the player can claim them.
namespace Rewards {

// The set of gifts with that id for the player's level, or null.
const Net::Static::GiftData* FindGift(const Farm& farm, std::string_view id);
// Draws one of the rows that are available at the player's level, weighted by Prob. Empty when there is none.
std::optional<Net::AuthResponse::Consum> Draw(const Farm& farm, Dice& dice, const std::vector<Net::Static::RewardElement>& rows);
std::optional<Net::AuthResponse::Consum> DrawGift(const Farm& farm, Dice& dice, std::string_view set);
// The available rows whose goods the farm can already produce. If these are fewer than `enough`, all available rows.
std::vector<Net::Static::RewardElement> MadeHere(const Farm& farm, const std::vector<Net::Static::RewardElement>& rows,
                                                 std::size_t enough);

Refusal MayGetMyGift(const Farm& farm);
// The golden tree gives coins once a day.
Refusal MayGetGoldenTreeReward(const Farm& farm);

bool HasTheater(const Farm& farm);               // the player's level is high enough
std::int64_t AdvTheaterCount(const Farm& farm);  // how many adverts the theatre offers a day
Refusal MayGetAdvTheaterReward(const Farm& farm);

}  // namespace Rewards

namespace ProjectUtils {

double RoundToDigits(double value, int digits);  // rounds to `digits` significant digits: 12345, 2 gives 12000
double GetCoinsMultiplierPerLevel(const Farm& farm);
std::int64_t GetCoinsWithCoinsMultiplierPerLevel(const Farm& farm, std::int64_t amount, double luckyCoinFactor = 1);
std::int64_t GetRubyWithLuckyCoinMultiplier(std::int64_t amount, double luckyCoinFactor);  // rounded to a multiple of 10

}  // namespace ProjectUtils
