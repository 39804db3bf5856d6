#include <algorithm>
#include <array>

#include "Player.h"
#include "base/Lookup.h"
#include "records/Player.h"
#include "records/Social.h"
#include "records/requests/Production.h"
#include "records/requests/Social.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Slots.h"
#include "rules/Trades.h"

using namespace ProjectUtils;

// What he has plenty of and nobody waits for.
const Net::Static::ProductData* PatientPlayer::Surplus() {
    constexpr double kPlenty = 12, kTight = 0.6;
    const Farm farm = TheFarm();
    const Net::Static::ProductData* best = nullptr;
    double most = 0;
    for (const auto& product : farm.config.ProductDatas) {
        const auto storage = StorageOf(farm.config, product.Id);
        if (!storage || FillOf(*storage) < kTight || product.Group == "land") continue;
        const double spare = -Missing(product.Id) - kPlenty;
        if (spare > most && TradeUtils::GetMostUnits(farm, product) > 0) best = &product, most = spare;
    }
    return best;
}

bool PatientPlayer::Trade() {
    bool busy = false;
    const auto stall = _account.Player.Market;
    for (const auto& slot : stall) {
        const auto state = TradeUtils::GetState(*slot, _now);
        if (TradeUtils::IsSold(state)) busy |= Do(Requests::TradesGetReward{slot->Id, false}, kTap);
        if (state != TradeUtils::SlotState::Empty) continue;
        const auto* product = Surplus();
        if (!product) continue;
        const std::int64_t units = std::min<std::int64_t>(TradeUtils::GetMostUnits(TheFarm(), *product), 10);
        const auto prices = TradeUtils::GetPrices(TheFarm(), *product, units);
        busy |= Do(Requests::TradesSell{slot->Id, product->Id, units, false, (prices.Lowest + prices.Highest) / 2}, kWindow);
    }

    // The bot has what walls and storages are made of.
    Do(Requests::BotStoreTimerRefreshBotStore{}, 0);
    const auto offers = _account.Player.NyMarket;
    for (const auto& offer : offers) {
        const auto* product = Config().FindProduct(offer->Consum.Type);
        constexpr std::int64_t kFew = 4;
        constexpr std::array<std::string_view, 3> kUseful{"materials", "tools", "land"};
        if (offer->Uid.empty() && product && Contains(kUseful, product->Group) && Owned(product->Id) < kFew &&
            offer->Price.Type == "coins" && IsEnough(TheFarm(), offer->Price) &&
            Do(Requests::BotStoreBuyNyConsum{offer->Id}, kWindow))
            busy = true;
    }
    return busy;
}

bool PatientPlayer::Fertilize() {
    const auto slots = _account.Player.Slots;
    for (const auto& slot : slots) {
        const auto build = FindBuild(_account.Player, slot->Bid);
        if (build && !SlotUtils::MayFertilize(TheFarm(), *slot, *build) &&
            Owned(std::string(SlotUtils::GetFertilizer(Config(), *build))) > 0 && Do(Requests::SlotsFertilize{slot->Id}, kStroke))
            return true;
    }
    return false;
}
