#include "rules/LuckyCoin.h"

#include "base/Format.h"
#include "base/Lookup.h"
#include "base/MathUtils.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"

namespace LuckyCoinUtils {

const Net::AuthResponse::LuckyCoin& CoinOf(const Farm& farm) { return farm.player.Sales->LuckyCoin; }

const Net::Static::LuckyCoinData* DataOf(const Farm& farm) {
    for (const auto& data : farm.config.LuckyCoinDatas)
        if (data.Id == CoinOf(farm).CoinDataId && data.FromLevel <= farm.player.Level && farm.player.Level < data.ToLevel)
            return &data;
    return nullptr;
}

bool IsAvaliable(const Farm& farm) { return CoinOf(farm).IsAvailable; }
bool IsActivated(const Farm& farm) { return IsAvaliable(farm) && CoinOf(farm).IsActivated; }

LuckyCoinState StateOf(const Farm& farm) {
    if (IsActivated(farm)) return LuckyCoinState::Activated;
    return IsAvaliable(farm) ? LuckyCoinState::Enable : LuckyCoinState::Disable;
}

bool IsEnableBonusFromLuckyCoin(const Farm& farm, std::string_view storeId) {
    const auto* data = IsActivated(farm) ? DataOf(farm) : nullptr;
    return data && Contains(data->Products, storeId);
}

std::string GetCoinBonusWithRule(double value) { return Format("x{0}", MathUtils::TrueMathRound(value, 1)); }

void Remove(OwnFarm& farm) {
    auto& coin = farm.player.Sales->LuckyCoin;
    coin.IsAvailable = coin.IsActivated = false;
    coin.ExpirationTimer = {};
}

}  // namespace LuckyCoinUtils
