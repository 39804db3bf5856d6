#include "rules/Rewards.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <string>

#include "base/Dice.h"
#include "base/Lookup.h"
#include "base/MathUtils.h"
#include "records/Consum.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Orders.h"
#include "records/static/Static.h"
#include "rules/AdvertLimits.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/Days.h"

using namespace ProjectUtils;

namespace Rewards {

const Net::Static::GiftData* FindGift(const Farm& farm, std::string_view id) {
    for (const auto& gift : farm.config.GiftDatas)
        if (gift.Id == id && Net::Static::AppliesAt(gift, farm.player.Level)) return &gift;
    return nullptr;
}

namespace {

bool IsAllowed(const Farm& farm, const Net::Static::RewardElement& row) {
    const auto* product = row.Decor ? nullptr : farm.config.FindProduct(row.Type);
    return row.Prob > 0 && (row.Decor || (product && product->NeedLevel <= farm.player.Level));
}

}  // namespace

std::vector<Net::Static::RewardElement> MadeHere(const Farm& farm, const std::vector<Net::Static::RewardElement>& rows,
                                                 std::size_t enough) {
    const auto unmade = Buildings::GetNonProducedProducts(farm);
    std::vector<Net::Static::RewardElement> allowed, made;
    std::ranges::copy_if(rows, std::back_inserter(allowed), [&](const auto& row) { return IsAllowed(farm, row); });
    std::ranges::copy_if(allowed, std::back_inserter(made), [&](const auto& row) { return !Contains(unmade, row.Type); });
    return made.size() < enough ? allowed : made;
}

std::optional<Net::AuthResponse::Consum> Draw(const Farm& farm, Dice& dice, const std::vector<Net::Static::RewardElement>& rows) {
    double weights = 0;
    for (const auto& row : rows)
        if (IsAllowed(farm, row)) weights += row.Prob;
    double place = dice.Share() * weights;
    const Net::Static::RewardElement* drawn = nullptr;
    for (const auto& row : rows) {
        if (!IsAllowed(farm, row)) continue;
        drawn = &row;
        if ((place -= row.Prob) < 0) break;
    }
    if (!drawn) return {};
    return Net::AuthResponse::Consum{drawn->Type, dice.Between(drawn->Min, std::max(drawn->Min, drawn->Max))};
}

std::optional<Net::AuthResponse::Consum> DrawGift(const Farm& farm, Dice& dice, std::string_view set) {
    const auto* gift = FindGift(farm, set);
    return gift ? Draw(farm, dice, gift->Gifts) : std::nullopt;
}

Refusal MayGetMyGift(const Farm& farm) {
    if (farm.player.Level < GetConstLong(farm, "giftMinLevel")) return ErrorConsts::REFUSED;
    const std::int64_t due = GetPlayerCustomLong(farm.player, Custom::GiftTimer) + GetConstLong(farm, "giftInterval");
    return farm.now < due ? Refusal(ErrorConsts::REFUSED) : Refusal();
}

Refusal MayGetGoldenTreeReward(const Farm& farm) {
    if (Buildings::CountStanding(farm.player, "golden_tree") == 0) return ErrorConsts::Player::NO_GOLDEN_TREE;
    if (GetPlayerCustomLong(farm.player, Custom::GoldenTreeTimer) >= GetDayBegin(farm.now))
        return ErrorConsts::Player::INCORRECT_GOLDEN_TREE_INTERVAL;
    return {};
}

bool HasTheater(const Farm& farm) { return farm.player.Level >= GetConstLong(farm, "advTheaterMinLevel"); }
std::int64_t AdvTheaterCount(const Farm& farm) { return AdvertLimits::Limit(farm, Advert::Theater); }

Refusal MayGetAdvTheaterReward(const Farm& farm) {
    if (!HasTheater(farm)) return ErrorConsts::Adv::INSUFFICIENT_LEVEL_FOR_ADV;
    // The game offers only AdvTheaterCount adverts a day, but rewards for two more are accepted.
    if (GetPlayerCustomLong(farm.player, Custom::AdvTheaterCounter) >= AdvTheaterCount(farm) + 2)
        return ErrorConsts::Adv::DAILY_ADV_ACCELERATIONS_EXCEEDED;
    if (farm.now < GetPlayerCustomLong(farm.player, Custom::AdvTheaterTimer))
        return ErrorConsts::Adv::INCORRECT_ADV_ACCELERATION_INTERVAL;
    return {};
}

}  // namespace Rewards

namespace ProjectUtils {

double RoundToDigits(double value, int digits) {
    const double whole = std::floor(value);
    const int length = int(std::to_string(std::int64_t(std::abs(whole))).size());
    const double scale = std::pow(10.0, length - (digits <= 0 ? 1 : std::min(digits, length)));
    return std::nearbyint(whole / scale) * scale;
}

double GetCoinsMultiplierPerLevel(const Farm& farm) {
    const auto* level = farm.config.FindLevel(farm.player.Level);
    return level && level->CoinsMultiplier != 0 ? level->CoinsMultiplier : 1;
}

std::int64_t GetCoinsWithCoinsMultiplierPerLevel(const Farm& farm, std::int64_t amount, double luckyCoinFactor) {
    return std::int64_t(RoundToDigits(RoundToDigits(GetCoinsMultiplierPerLevel(farm) * double(amount), 2) * luckyCoinFactor, 2));
}

std::int64_t GetRubyWithLuckyCoinMultiplier(std::int64_t amount, double luckyCoinFactor) {
    return MathUtils::TrueMathRoundToLong(double(amount) * luckyCoinFactor / 10) * 10;
}

}  // namespace ProjectUtils
