#include <algorithm>
#include <array>

#include "Farmer.h"
#include "base/Lookup.h"
#include "records/Player.h"
#include "records/Social.h"
#include "records/requests/Sea.h"
#include "records/requests/Social.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Deliveries.h"
#include "rules/Trades.h"
#include "server/Stalls.h"

using namespace ProjectUtils;

// The product of which the farm has the most to spare; null while there is enough room. Tools and materials are always useful, so
// they are sold only if the storage is nearly full.
const Net::Static::ProductData* Farmer::Surplus() {
    constexpr double kPlenty = 12, kTight = 0.6, kFull = 0.95;
    const Farm farm = TheFarm();
    const Net::Static::ProductData* best = nullptr;
    double most = 0;
    for (const auto& product : farm.config.ProductDatas) {
        const auto storage = Inventory::StorageOf(farm.config, product.Id);
        if (!storage || FillOf(*storage) < (product.IsSpecial ? kFull : kTight)) continue;
        const double spare = -Missing(product.Id) - kPlenty;
        if (spare > most && TradeUtils::GetMostUnits(farm, product) > 0) best = &product, most = spare;
    }
    return best;
}

bool Farmer::Sell() {
    bool busy = false;
    const auto stall = _account.Player.Market;
    for (const auto& slot : stall) {
        busy |= Do(Requests::TradesGetReward{slot->Id, false}, kTap);
        if (TradeUtils::GetState(*slot, _clock.Now()) != TradeUtils::SlotState::Empty) continue;
        const auto* product = Surplus();
        if (!product) continue;
        const std::int64_t units = std::min<std::int64_t>(TradeUtils::GetMostUnits(TheFarm(), *product), 10);
        const auto prices = TradeUtils::GetPrices(TheFarm(), *product, units);
        busy |= Do(Requests::TradesSell{slot->Id, product->Id, units, false, (prices.Lowest + prices.Highest) / 2}, kWindow);
    }
    return busy;
}

// Buys useful goods in Gustav's shop and from the radio, and sends the delivery boat for the product that is missing most.
bool Farmer::Shop() {
    constexpr std::int64_t kFew = 4;
    constexpr std::int64_t kPause = 600, kPart = 10;  // the radio: seconds between two looks; pays at most 1/kPart of the coins
    constexpr std::array<std::string_view, 3> kUseful{"materials", "tools", "land"};
    bool busy = Do(Requests::BotStoreTimerRefreshBotStore{}, 0);
    if (Owned("gustav_shop_ticket") > 0) busy |= Do(Requests::BotStoreRubyRefreshBotStore{true}, kTap);
    const auto offers = _account.Player.NyMarket;
    for (const auto& offer : offers) {
        const auto* product = Config().FindProduct(offer->Consum.Type);
        if (product && Contains(kUseful, product->Group) && offer->Price.Type == "coins" &&
            (Owned(product->Id) < kFew || _lacking.contains(product->Id)))
            busy |= Do(Requests::BotStoreBuyNyConsum{offer->Id}, kWindow);
    }

    if (_played >= _nextRadio && Buildings::CountStanding(_account.Player, "radio") > 0) {
        _nextRadio = _played + kPause;
        for (const auto& trade : Server::Stalls::OnRadio(_world, TheFarm()))
            if (trade->Uid.empty() && _waited.contains(trade->Consum.Type) && trade->Price.Amount <= Owned("coins") / kPart)
                busy |= Do(Requests::TradesBuy{.Sid = trade->Id, .Uid = trade->Owner, .Global = true}, kWindow);
    }
    busy |= Do(Requests::BoatRentalFreeDelivery{}, kWindow) || Do(Requests::BoatRentalHireDelivery{4, true}, kWindow) ||
            Do(Requests::BoatRentalRewardDelivery{"3"}, kWindow);
    const Net::Static::ProductData* most = nullptr;
    for (const auto& product : Config().ProductDatas)
        if (!BoatRentalUtils::MayFetch(TheFarm(), &product) && (!most || Missing(product.Id) > Missing(most->Id)))
            most = &product;
    return (most && Do(Requests::BoatRentalStartDelivery{most->Id}, kWindow)) || busy;
}
