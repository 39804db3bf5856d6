#include "rules/BotStore.h"

#include <algorithm>
#include <cmath>

#include "base/Dice.h"
#include "base/Lookup.h"
#include "records/Social.h"
#include "records/static/Farm.h"
#include "records/static/Orders.h"
#include "records/static/Static.h"
#include "rules/Constants.h"
#include "rules/Days.h"
#include "rules/Greenhouse.h"
#include "rules/Inventory.h"
#include "rules/Rewards.h"
#include "rules/Tickets.h"

namespace BotStoreUtils {

using namespace ProjectUtils;

std::int64_t GetRefreshInterval(const Farm& farm) {
    const std::int64_t interval = GetConstLong(farm, "nyMarketRefreshInterval");
    return interval > 0 ? interval : kDay;
}

Consum GetRefreshPrice(const Farm& farm, bool useTicket) {
    return useTicket ? Consum{std::string(TicketUtils::TicketNyMarket), 1}
                     : Consum{"ruby", GetConstLong(farm, "refreshNyMarketPrice")};
}

namespace {

// Coin prices are above the highest price that players can ask at their stalls; otherwise players could resell the goods at a
// profit. Some offers cost rubies, and so do all goods without a price in coins.
Consum PriceOf(const Farm& farm, Dice& dice, const Consum& goods) {
    constexpr std::int64_t kForRubies = 4;  // one in four offers costs rubies
    constexpr double kRubies = 0.8;         // relative to the price of missing goods
    const auto* product = farm.config.FindProduct(goods.Type);
    const std::int64_t worth = product ? product->CoinsPrice * goods.Amount : 0;
    const double factor = GetConstDouble(farm, "maxMarketPriceFactor") * double(dice.Between(105, 125)) / 100;
    if (worth > 0 && dice.Below(0, kForRubies) != 0) return {"coins", std::int64_t(std::ceil(double(worth) * factor))};
    const auto rubies = double(GetConsumRubyPrice(farm.config, goods));
    return {"ruby", std::max<std::int64_t>(1, std::int64_t(std::ceil(rubies * kRubies)))};
}

}  // namespace

SharedList<Net::AuthResponse::NyMarket> DrawOffers(const Farm& farm, Dice& dice) {
    constexpr std::int64_t kOffers = 8;
    SharedList<Net::AuthResponse::NyMarket> offers;
    const auto* set = Rewards::FindGift(farm, "bot_store");
    if (!set) return offers;
    auto rows = set->Gifts;
    std::erase_if(rows, [&](const auto& row) {
        return Contains(GreenhouseUtils::kBoosters, row.Type) && !GreenhouseUtils::IsUsable(farm, row.Type);
    });
    while (std::ssize(offers) < kOffers) {
        const auto goods = Rewards::Draw(farm, dice, rows);
        if (!goods) break;
        std::erase_if(rows, [&](const auto& row) { return row.Type == goods->Type; });
        offers.push_back(std::make_shared<Net::AuthResponse::NyMarket>(
            Net::AuthResponse::NyMarket{std::ssize(offers), *goods, PriceOf(farm, dice, *goods), {}}));
    }
    return offers;
}

}  // namespace BotStoreUtils
