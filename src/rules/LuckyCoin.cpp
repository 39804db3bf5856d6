#include "rules/LuckyCoin.h"

#include <algorithm>

#include "base/Dice.h"
#include "base/Format.h"
#include "base/Lookup.h"
#include "base/MathUtils.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/requests/Shop.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/Action.h"
#include "rules/Constants.h"
#include "rules/Timers.h"

using ProjectUtils::GetConstLong;
using ProjectUtils::GetPlayerCustomLong;
using ProjectUtils::IsExpired;
using ProjectUtils::SetPlayerCustomLong;

namespace LuckyCoinUtils {

namespace {

constexpr std::string_view kNextCoin = "luckyCoinTimer";  // from when on there may be another one

// The wheel, and how often each field wins.
struct Field {
    double Value;
    int Weight;
};
constexpr Field kWheel[] = {{1.3, 6}, {2, 2}, {1.2, 8}, {1.5, 4}, {3, 1}, {1.4, 5}};

bool IsFor(const Farm& farm, const Net::Static::LuckyCoinData& data) {
    return data.FromLevel <= farm.player.Level && farm.player.Level < data.ToLevel;
}

double DrawValue(Dice& dice) {
    int weights = 0;
    for (const Field& field : kWheel) weights += field.Weight;
    std::int64_t place = dice.Below(0, weights);
    for (const Field& field : kWheel)
        if ((place -= field.Weight) < 0) return field.Value;
    return kWheel[0].Value;
}

}  // namespace

const Net::AuthResponse::LuckyCoin& CoinOf(const Farm& farm) { return farm.player.Sales->LuckyCoin; }

const Net::Static::LuckyCoinData* DataOf(const Farm& farm) {
    for (const auto& data : farm.config.LuckyCoinDatas)
        if (data.Id == CoinOf(farm).CoinDataId && IsFor(farm, data)) return &data;
    return nullptr;
}

// A coin that the player has outgrown is worth nothing any more.
bool IsAvaliable(const Farm& farm) { return CoinOf(farm).IsAvailable && DataOf(farm); }
bool IsActivated(const Farm& farm) { return IsAvaliable(farm) && CoinOf(farm).IsActivated; }

LuckyCoinState StateOf(const Farm& farm) {
    if (IsActivated(farm)) return LuckyCoinState::Activated;
    return IsAvaliable(farm) ? LuckyCoinState::Enable : LuckyCoinState::Disable;
}

bool IsEnableBonusFromLuckyCoin(const Farm& farm, std::string_view storeId) {
    return IsActivated(farm) && Contains(DataOf(farm)->Products, storeId);
}

std::string GetCoinBonusWithRule(double value) { return Format("x{0}", MathUtils::TrueMathRound(value, 1)); }

void Remove(OwnFarm& farm) {
    auto& coin = farm.player.Sales->LuckyCoin;
    coin.IsAvailable = coin.IsActivated = false;
    coin.ExpirationTimer = {};
}

void Welcome(OwnFarm& farm, Dice& dice) {
    if (IsAvaliable(farm) && !IsExpired(CoinOf(farm).ExpirationTimer, farm.now)) return;
    const std::int64_t pause = GetConstLong(farm, "luckyCoinInterval"), next = GetPlayerCustomLong(farm.player, kNextCoin);
    const auto data = std::ranges::find_if(farm.config.LuckyCoinDatas, [&](const auto& one) { return IsFor(farm, one); });
    if (data == farm.config.LuckyCoinDatas.end() || farm.now < next) return;
    SetPlayerCustomLong(farm, kNextCoin, farm.now + pause);
    if (next == 0) return;  // the first days bring surprises enough
    auto& coin = farm.player.Sales->LuckyCoin;
    coin = {.Id = "coin_" + std::to_string(farm.now), .CoinDataId = data->Id, .IsAvailable = true, .Value = DrawValue(dice)};
    for (const Field& field : kWheel) coin.Slots.push_back(field.Value);
}

}  // namespace LuckyCoinUtils

namespace Requests {

Refusal LuckyCoinActivate::May(const Farm& farm) const {
    const bool waits = LuckyCoinUtils::StateOf(farm) == LuckyCoinUtils::LuckyCoinState::Enable;
    return waits ? Refusal() : ErrorConsts::Sales::COIN_OF_LUCK_UNAVAILABLE;
}
LuckyCoinActivate::Reply LuckyCoinActivate::Draw(const Farm& farm, Dice&) const {
    return {{farm.now, GetConstLong(farm, "luckyCoinDuration")}};
}
Outcome LuckyCoinActivate::Do(OwnFarm& farm, const Reply& reply) const {
    auto& coin = farm.player.Sales->LuckyCoin;
    coin.IsActivated = true;
    coin.ExpirationTimer = reply.ExpirationTimer;
    return {};
}

}  // namespace Requests
