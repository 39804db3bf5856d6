#include "Farmer.h"

#include <algorithm>

#include "base/Lookup.h"
#include "records/Buildings.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/Slots.h"
#include "records/requests/Buildings.h"
#include "records/requests/Production.h"
#include "records/requests/Progress.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/Growth.h"
#include "rules/Orders.h"
#include "rules/Placing.h"
#include "rules/Slots.h"

// Production and customers.
using namespace ProjectUtils;
using Net::Static::ProductData;

// Adds the grass and the nectar that have appeared by themselves; in the game, the client asks for them.
void Farmer::LetGrow() {
    if (const auto nectar = GrowthUtils::DrawNectar(TheFarm(), _world.dice); !nectar.empty())
        Do(Requests::SlotsCollectNectar{nectar}, 0);
    for (const auto& grass : {GrowthUtils::kAutoGrass, GrowthUtils::kSprinkleGrass}) {
        const Farm farm = TheFarm();
        const auto* kind = farm.config.FindBuild(grass.Id);
        const std::int64_t tufts = GrowthUtils::GetNewTufts(farm, grass, Buildings::CountStanding(farm.player, grass.Id));
        if (tufts == 0 || (grass.NeedsSprinkler && Buildings::CountStanding(farm.player, "sprinkle") == 0)) continue;
        std::vector<Requests::TilePoint> tiles;
        if (const auto place = PlaceFor(*kind)) tiles.push_back({std::int32_t(place->x), std::int32_t(place->y)});
        Do(Requests::BuildCreateGrass{tiles, kind->Id}, 0);
    }
}

// ---- reaping, sowing, feeding, baking ------------------------------------------------------------------------

bool Farmer::Harvest() {
    bool busy = false;
    const auto slots = _account.Player.Slots;
    for (const auto& slot : slots) {
        const Farm farm = TheFarm();
        const auto build = Buildings::Find(farm.player, slot->Bid);
        if (!build || SlotUtils::MayCollect(farm, *slot, *build)) continue;
        const auto* product = farm.config.FindProduct(slot->Pid);
        const auto storage = Inventory::StorageOf(farm.config, product->Rewards.empty() ? slot->Pid : product->Rewards[0].Type);
        if (storage && FillOf(*storage) >= 1) continue;
        busy |= Do(Requests::SlotsCollect{slot->Id}, build->Type == "field" ? kStroke : kTap);
    }
    return busy;
}

bool Farmer::Sow() {
    bool busy = false;
    const auto slots = _account.Player.Slots;
    for (const auto& slot : slots) {
        const Farm farm = TheFarm();
        const auto build = Buildings::Find(farm.player, slot->Bid);
        if (!build || build->Type != "field" || !SlotUtils::IsEmpty(*slot)) continue;
        const ProductData* best = nullptr;
        double most = 0;
        for (const std::string& id : farm.config.FindBuild("field")->Produce) {
            const auto* crop = farm.config.FindProduct(id);
            if (!crop || crop->NeedLevel > farm.player.Level ||
                !CheckIsCanBuy(farm, Actions::PriceOf(Requests::SlotsProduce{slot->Id, id}, farm)))
                continue;
            constexpr double kStock = 12;             // of each crop, so that there is always some to sow
            const bool late = crop->Duration > Away;  // it would block the field at the next visit, so only if it is needed
            const double value = (Missing(id) + (late ? 0 : kStock)) * double(crop->CoinsPrice);
            if (value > most) best = crop, most = value;
        }
        if (best) busy |= Do(Requests::SlotsProduce{slot->Id, best->Id}, kStroke);
    }
    return busy;
}

bool Farmer::Make() {
    bool busy = false;
    const auto slots = _account.Player.Slots;
    for (const auto& slot : slots) {
        const Farm farm = TheFarm();
        const auto build = Buildings::Find(farm.player, slot->Bid);
        const auto* kind = build ? farm.config.FindBuild(build->Type) : nullptr;
        if (!kind || kind->Id == "field" || !SlotUtils::IsEmpty(*slot)) continue;
        const ProductData* best = nullptr;
        double most = 0;
        for (const std::string& id : kind->Produce) {
            const auto* product = farm.config.FindProduct(id);
            if (!product || SlotUtils::MayProduce(farm, *slot, *build, *product) || !CanSpare(product->Prices)) continue;
            const double stock = product->Group == "feed" ? 6 : 3;  // keep some of each
            const double value = (Missing(id) + stock) * double(product->CoinsPrice);
            if (value > most) best = product, most = value;
        }
        if (best) busy |= Do(Requests::SlotsProduce{slot->Id, best->Id}, kTap);
    }
    return busy;
}

// ---- customers -----------------------------------------------------------------------------------------------

bool Farmer::Serve() {
    constexpr std::int64_t kPatience = 1800;  // seconds after which an order that can't be served is skipped
    bool busy = false;
    const auto orders = _account.Player.Orders;
    const auto unmade = Buildings::GetNonProducedProducts(TheFarm());
    for (const auto& order : orders) {
        const Farm farm = TheFarm();
        if (OrderUtils::IsOver(*order, farm.now)) {
            busy |= Do(Requests::OrdersRecreate{order->Id}, kTap, order->Build);  // a new order; the pier pays its reward now
            continue;
        }
        if (!OrderUtils::IsOpen(*order)) continue;
        if (CanSpare(order->Products) && Do(Requests::OrdersComplete{order->Id}, kWindow, order->Build)) {
            busy = true, ++log.Orders, log.WaitedServed += int(_waiting.erase(order->Id));
            continue;
        }
        const bool old = _played - _seen.try_emplace(order->Id, _played).first->second > kPatience;
        const bool hopeless = old || std::any_of(order->Products.begin(), order->Products.end(),
                                                 [&](const auto& product) { return Contains(unmade, product.Type); });
        if (hopeless && farm.player.Level >= 4 && Do(Requests::OrdersSkip{order->Id}, kWindow)) busy = true, ++log.Skipped;
    }
    return busy;
}

// ---- fertilizer and tickets ----------------------------------------------------------------------------------

bool Farmer::Fertilize() {
    const auto slots = _account.Player.Slots;
    for (const auto& slot : slots) {
        const auto build = Buildings::Find(_account.Player, slot->Bid);
        if (build && !SlotUtils::MayFertilize(TheFarm(), *slot, *build) &&
            Owned(std::string(SlotUtils::GetFertilizer(Config(), *build))) > 0 && Do(Requests::SlotsFertilize{slot->Id}, kStroke))
            return true;
    }
    return false;
}

// Uses the catalyst, which halves the time of one product, and tickets, which take half an hour from any work.
bool Farmer::Hurry() {
    if (Buildings::CountStanding(_account.Player, "catalyst") > 0 && Do(Requests::SlotsRandAxel{}, kWindow))
        return Do(Requests::SlotsSelectAxel{_account.Player.Service.AxelProducts.front()}, kTap);
    const std::int64_t worth = GetConstLong(TheFarm(), "advSpeedupTimer");
    if (Owned("produce_speedup_ticket") == 0) return false;
    const auto slots = _account.Player.Slots;
    for (const auto& slot : slots) {
        const Farm farm = TheFarm();
        if (SlotUtils::InProgress(*slot, farm.now) && SlotUtils::IsFirstProduceSlot(farm, *slot) &&
            SlotUtils::GetTimeLeft(farm, *slot) >= worth && Do(Requests::SlotsAccelerate{slot->Id, worth, true}, kTap))
            return true;
    }
    return false;
}
