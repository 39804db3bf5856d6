#include "rules/Trades.h"

#include <algorithm>
#include <cmath>

#include "base/Lookup.h"
#include "base/MathUtils.h"
#include "records/Player.h"
#include "records/Social.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Constants.h"
#include "rules/Timers.h"

namespace TradeUtils {

using namespace ProjectUtils;

SlotState GetState(const Slot& slot, std::int64_t now) {
    if (!slot.Consum) return SlotState::Empty;
    if (!slot.Name.empty()) return SlotState::SoldToPlayer;
    return IsExpired(slot, now) ? SlotState::SoldToBot : SlotState::OnSale;
}

const SharedList<Slot>& GetRow(const Net::AuthResponse::Player& player, bool forFriends) {
    return forFriends ? player.FriendsMarket : player.Market;
}

std::shared_ptr<Slot> FindSlot(const Net::AuthResponse::Player& player, std::int64_t id, bool forFriends) {
    return FindById(GetRow(player, forFriends), id);
}

void NoteSale(const Net::AuthResponse::Player& player, const Slot& sold) {
    auto slot = FindSlot(player, sold.Id, false);
    if (!slot) slot = FindSlot(player, sold.Id, true);
    if (!slot || !slot->Consum || sold.StartTime + sold.Duration < slot->StartTime) return;
    slot->ShortUid = sold.ShortUid;
    slot->Name = sold.Name;
    slot->Price = sold.Price;
    slot->Duration = sold.Duration;
}

std::optional<Net::AuthResponse::Consum> GetSlotPrice(const Farm& farm, bool forFriends) {
    const auto* stall = farm.config.FindBuild("market");
    const auto owned = std::ssize(GetRow(farm.player, forFriends));
    if (!stall || (farm.player.Market.empty() && farm.player.FriendsMarket.empty())) return {};
    const auto& prices = forFriends ? stall->FriendSlotPrices : stall->SlotPrices;
    const std::int64_t next = std::max<std::int64_t>(0, owned - (forFriends ? stall->StartFriendsSlots : stall->StartSlots));
    return next < std::ssize(prices) ? std::optional(prices[std::size_t(next)]) : std::nullopt;
}

std::int64_t GetMostUnits(const Farm& farm, const Net::Static::ProductData& product) {
    const std::int64_t most = GetConstLong(farm, "maxMarketAmount");
    const double cheapest = GetConstDouble(farm, "minMarketPriceFactor") * double(product.CoinsPrice);
    if (cheapest <= 0) return most;
    return std::int64_t(std::min(double(most), std::floor(double(GetConstLong(farm, "maxMarketPrice")) / cheapest)));
}

PriceRange GetPrices(const Farm& farm, const Net::Static::ProductData& product, std::int64_t units) {
    const double worth = double(units) * double(product.CoinsPrice), limit = double(GetConstLong(farm, "maxMarketPrice"));
    const auto times = [&](std::string_view factor) {
        return MathUtils::TrueMathRoundToLong(std::clamp(worth * GetConstDouble(farm, factor), 0., limit));
    };
    const std::int64_t lowest = std::max<std::int64_t>(1, times("minMarketPriceFactor"));
    return {lowest, std::max(lowest, times("maxMarketPriceFactor"))};
}

std::int64_t GetSaleDuration(const Farm& farm, const Net::Static::ProductData& product, std::int64_t price, bool forFriends) {
    const std::string row = forFriends ? "Friend" : "";
    const std::int64_t least = GetConstLong(farm, "notForSale" + row + "Interval" + (product.BotPrioritySell ? "Special" : ""));
    if (product.BotPrioritySell) return least;
    return std::max(least, MathUtils::TrueMathRoundToLong(GetConstDouble(farm, "durationSale" + row + "Factor") * double(price)));
}

std::int64_t GetCoinsToBattery(const Farm& farm) {
    const auto* level = farm.config.FindLevel(farm.player.Level);
    return level && level->CoinsToBattery > 0 ? level->CoinsToBattery : GetConstLong(farm, "coinsToBattery");
}

std::int64_t ConvertCoinsToBattery(const Farm& farm, std::int64_t coins) {
    const std::int64_t rate = GetCoinsToBattery(farm);
    return rate < 1 ? 0 : coins / rate;
}

std::int64_t GetBatteries(const Farm& farm, const Slot& sold, bool forFriends) {
    const bool mayCome = !forFriends && sold.Price && GetPlayerCustomLong(farm.player, Custom::Batteries) > 0;
    return mayCome ? ConvertCoinsToBattery(farm, sold.Price->Amount) : 0;
}

}  // namespace TradeUtils
