#include "rules/LuckyCoin.h"

#include <algorithm>

#include "base/Dice.h"
#include "base/Format.h"
#include "base/Lookup.h"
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

// For this many seconds after the coin has expired, it still multiplies payments: the player may have seen the price before.
constexpr std::int64_t kPaying = 3600;
constexpr double kWheel[] = {1.3, 1.8, 1.2, 1.5, 2, 1.4};  // all fields have the same chance

bool IsFor(const Farm& farm, const Net::Static::LuckyCoinData& data) {
    return data.FromLevel <= farm.player.Level && farm.player.Level < data.ToLevel;
}

}  // namespace

const Net::AuthResponse::LuckyCoin& CoinOf(const Farm& farm) { return farm.player.Sales->LuckyCoin; }

const Net::Static::LuckyCoinData* DataOf(const Farm& farm) {
    for (const auto& data : farm.config.LuckyCoinDatas)
        if (data.Id == CoinOf(farm).CoinDataId && IsFor(farm, data)) return &data;
    return nullptr;
}

// A coin is worthless once the player has left its range of levels.
bool IsAvaliable(const Farm& farm) { return CoinOf(farm).IsAvailable && DataOf(farm); }
bool IsActivated(const Farm& farm) { return IsAvaliable(farm) && CoinOf(farm).IsActivated; }

LuckyCoinState StateOf(const Farm& farm) {
    if (IsActivated(farm)) return LuckyCoinState::Activated;
    return IsAvaliable(farm) ? LuckyCoinState::Enable : LuckyCoinState::Disable;
}

bool IsEnableBonusFromLuckyCoin(const Farm& farm, std::string_view storeId) {
    return IsActivated(farm) && Contains(DataOf(farm)->Products, storeId);
}

bool Multiplies(const Farm& farm, std::string_view coinId, std::string_view storeId, std::int64_t paidAt) {
    const auto& coin = CoinOf(farm);
    const auto* data = DataOf(farm);
    return coin.IsActivated && coin.Id == coinId && coin.ExpirationTimer.StartTime <= paidAt &&
           !IsExpired(coin.ExpirationTimer, paidAt - kPaying) && data && Contains(data->Products, storeId);
}

void Remove(OwnFarm& farm) {
    auto& coin = farm.player.Sales->LuckyCoin;
    coin.IsAvailable = coin.IsActivated = false;
    coin.ExpirationTimer = {};
}

// Keeps the rest of the record, because a payment that was made in time may still arrive (Multiplies).
bool End(OwnFarm& farm, bool isBankOpen) {
    const std::int64_t kept = isBankOpen ? kPaying / 2 : 0;
    if (!IsActivated(farm) || !IsExpired(CoinOf(farm).ExpirationTimer, farm.now - kept)) return false;
    farm.player.Sales->LuckyCoin.IsAvailable = false;
    return true;
}

void Renew(OwnFarm& farm, Dice& dice) {
    auto& coin = farm.player.Sales->LuckyCoin;
    if (coin.IsActivated ? !IsExpired(coin.ExpirationTimer, farm.now - kPaying) : IsAvaliable(farm)) return;
    const std::int64_t pause = GetConstLong(farm, "luckyCoinInterval"),
                       next = GetPlayerCustomLong(farm.player, Custom::LuckyCoinTimer);
    const auto data = std::ranges::find_if(farm.config.LuckyCoinDatas, [&](const auto& one) { return IsFor(farm, one); });
    if (data == farm.config.LuckyCoinDatas.end() || farm.now < next) return;
    SetPlayerCustomLong(farm, Custom::LuckyCoinTimer, farm.now + pause);
    if (next == 0) return;  // no coin at the first login, only after the first pause
    coin = {.Id = "coin_" + std::to_string(farm.now),
            .CoinDataId = data->Id,
            .IsAvailable = true,
            .Value = kWheel[dice.Below(0, std::size(kWheel))]};
    coin.Slots.assign(std::begin(kWheel), std::end(kWheel));
}

}  // namespace LuckyCoinUtils

namespace Requests {

Refusal LuckyCoinActivate::May(const Farm& farm) const {
    const bool waits = LuckyCoinUtils::StateOf(farm) == LuckyCoinUtils::LuckyCoinState::Enable;
    return waits ? Refusal() : ErrorConsts::Sales::COIN_OF_LUCK_UNAVAILABLE;
}
LuckyCoinActivate::Reply LuckyCoinActivate::Draw(const Farm& farm, Dice&) const {
    return LuckyCoinActivateDataResponse{{farm.now, GetConstLong(farm, "luckyCoinDuration")}};
}
Outcome LuckyCoinActivate::Do(OwnFarm& farm, const Reply& reply) const {
    auto& coin = farm.player.Sales->LuckyCoin;
    coin.IsActivated = true;
    if (reply) coin.ExpirationTimer = reply->ExpirationTimer;
    return {};
}

}  // namespace Requests
