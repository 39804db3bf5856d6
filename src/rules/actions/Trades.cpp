#include "rules/Trades.h"

#include "base/Json.h"
#include "base/Log.h"
#include "base/Lookup.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Social.h"
#include "records/requests/Social.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Action.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/Days.h"
#include "rules/Friends.h"
#include "rules/Inventory.h"
#include "rules/PlayerIds.h"
#include "rules/Tasks.h"

// The player's own stall, and buying from others. The server handles what others buy from the player (server/Stalls.h).
namespace Requests {

using namespace ErrorConsts::Trades;
using namespace ProjectUtils;
using namespace TradeUtils;

namespace {

void Clear(Slot& slot) {
    slot.Consum = slot.Price = {};
    slot.Duration = slot.StartTime = 0;
    slot.ForFriends = slot.ForGlobal = false;
    slot.Uid.clear();
}

}  // namespace

// ---- selling

Refusal TradesSell::May(const Farm& farm) const {
    const auto slot = FindSlot(farm.player, Sid, FriendsMarket);
    if (!slot) return SLOT_MISSING;
    if (slot->Consum) return PRODUCT_IN_SLOT;
    const auto* product = farm.config.FindProduct(Type);
    if (!product || !Inventory::StorageOf(farm.config, Type) || Amount < 1 || Amount > GetMostUnits(farm, *product))
        return INCORRECT_PRODUCT;
    const PriceRange prices = GetPrices(farm, *product, Amount);
    if (Cost > prices.Highest) return PRICE_HIGHER_THAN_POSSIBLE;
    return Cost < prices.Lowest ? Refusal(PRICE_LOWER_THAN_POSSIBLE) : Refusal();
}

Consums TradesSell::Price(const Farm&) const { return {{Type, Amount}}; }

TradesSell::Reply TradesSell::Draw(const Farm& farm, Dice&) const {
    return RawJson::Of(GetSaleDuration(farm, *farm.config.FindProduct(Type), Cost, FriendsMarket));
}

Outcome TradesSell::Do(OwnFarm& farm, const Reply& seconds) const {
    constexpr std::int64_t kLongest = 100 * 365 * kDay;  // longer ones are errors
    std::int64_t answer = 0;
    const bool isDuration = FromJson(seconds.Bare(), answer) && answer >= 0 && answer <= kLongest;
    if (!isDuration) LogLine(LogLevel::Warning, "Can't Parse to long " + seconds.Text);
    if (const auto slot = FindSlot(farm.player, Sid, FriendsMarket)) {
        slot->Consum = {Type, Amount};
        slot->Price = {"coins", Cost};
        slot->StartTime = farm.now;
        slot->Duration = isDuration ? answer : GetSaleDuration(farm, *farm.config.FindProduct(Type), Cost, FriendsMarket);
    }
    TaskUtils::ProcessSellUnique(farm, Type);
    auto& sold = farm.player.Service.SoldProducts;
    if (!Contains(sold, Type)) sold.push_back(Type);
    return {};
}

// ---- taking goods back

Refusal TradesCancelSell::May(const Farm& farm) const {
    const auto slot = FindSlot(farm.player, Sid, FriendsMarket);
    if (!slot) return SLOT_MISSING;
    const SlotState state = GetState(*slot, farm.now);
    if (state == SlotState::Empty) return NO_PRODUCT_IN_SLOT;
    return IsSold(state) ? Refusal(IMPOSSIBLE_RETURN_PURCHASED_PRODUCT) : Refusal();
}

Consums TradesCancelSell::Price(const Farm& farm) const { return {{"ruby", GetConstLong(farm, "cancelSalePrice")}}; }

Outcome TradesCancelSell::Do(OwnFarm& farm) const {
    const auto slot = FindSlot(farm.player, Sid, FriendsMarket);
    if (!slot || !slot->Consum) return {};
    const Consum goods = *slot->Consum;
    Clear(*slot);
    return {.Gained = {goods}};
}

// ---- collecting the money

Refusal TradesGetReward::May(const Farm& farm) const {
    const auto slot = FindSlot(farm.player, Sid, FriendsMarket);
    if (!slot) return SLOT_MISSING;
    const SlotState state = GetState(*slot, farm.now);
    if (state == SlotState::Empty) return NO_PRODUCT_IN_SLOT;
    return IsSold(state) ? Refusal() : Refusal(PRODUCT_NOT_SOLD);
}

Outcome TradesGetReward::Do(OwnFarm& farm) const {
    const auto slot = FindSlot(farm.player, Sid, FriendsMarket);
    if (!slot || !slot->Price) return {};
    const Consum price = *slot->Price;
    Outcome outcome{.Gained = {price}};
    if (const std::int64_t batteries = GetBatteries(farm, *slot, FriendsMarket); batteries > 0) {
        IncPlayerCustomLong(farm, Custom::Batteries, -1);
        outcome.Gained.push_back({"battery", batteries});
    }
    if (!FriendsMarket) outcome.Steps.push_back({TaskType::RADIO_GET_REWARD, price.Amount});
    outcome.Steps.push_back({TaskType::MARKETS_GET_REWARD, price.Amount});
    Clear(*slot);
    slot->Global = false;
    slot->Name.clear();
    return outcome;
}

// ---- buying another slot

Refusal TradesBuySlot::May(const Farm& farm) const {
    if (farm.player.Market.empty() && farm.player.FriendsMarket.empty()) return MARKET_NOT_BUILT;
    return GetSlotPrice(farm, FriendsMarket) ? Refusal() : Refusal(NO_SLOT_FOR_PURCHASE);
}

Consums TradesBuySlot::Price(const Farm& farm) const { return {*GetSlotPrice(farm, FriendsMarket)}; }

Outcome TradesBuySlot::Do(OwnFarm& farm) const {
    const auto slot = std::make_shared<Slot>();
    slot->Id = NextId(farm.player);
    (FriendsMarket ? farm.player.FriendsMarket : farm.player.Market).push_back(slot);
    return {};
}

// ---- buying from other players

// Needs some progress in the game: otherwise a bot could create farm after farm and spend each one's first coins at one stall.
Refusal TradesBuy::May(const Farm& farm) const {
    const bool may = FriendsMarket ? FriendUtils::MayVisit(farm) : Buildings::CountStanding(farm.player, "radio") > 0;
    return may ? Refusal() : ErrorConsts::REFUSED;
}
Consums TradesBuy::Price(const Farm&) const { return {Cost}; }
Refusal TradesBuy::May(const Reply& reply) const { return reply.Expire ? SLOT_MISSING : Refusal(); }
Outcome TradesBuy::Do(OwnFarm& farm, const Reply&) const {
    auto& bought = farm.player.Service.PurchasedProducts;
    if (!FriendsMarket && !Contains(bought, Goods.Type)) bought.push_back(Goods.Type);
    return {.Gained = {Goods}, .Steps = {{TaskType::FRIENDS_BUY}, {TaskType::MARKETS_BUY, 1, Goods.Type, true}}};
}

// ---- getting other offers on the radio

Consums TradesRefreshTrades::Price(const Farm&) const { return {{"battery", 1}}; }

Outcome TradesRefreshTrades::Do(OwnFarm& farm, const Reply& ids) const {
    SetPlayerCustomLong(farm, Custom::RefreshTradesTimer, farm.now);
    farm.player.Trades = ids;
    return {};
}

}  // namespace Requests
