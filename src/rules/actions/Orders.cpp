#include "rules/Orders.h"

#include <algorithm>

#include "records/Errors.h"
#include "records/Player.h"
#include "records/requests/Progress.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Action.h"
#include "rules/AdvertLimits.h"
#include "rules/Constants.h"
#include "rules/Inventory.h"
#include "rules/Timers.h"

namespace Requests {

using namespace OrderUtils;
using namespace ProjectUtils;
using Net::AuthResponse::Timer;

namespace {

constexpr std::int64_t kSkipTime = 30;  // seconds; for orders whose row is no longer in the configuration

// The time for which the customer is away after a completed or skipped order.
Timer AwayFor(const Farm& farm, const Order& order, std::int64_t Net::Static::OrderData::* seconds) {
    const auto* row = TemplateOf(farm.config, order);
    return {farm.now, row ? row->*seconds : kSkipTime};
}

Refusal MayEnd(const Farm& farm, const std::shared_ptr<Order>& order) {
    return order && IsOpen(*order) && !HasExpired(*order, farm.now) ? Refusal() : ErrorConsts::REFUSED;
}

}  // namespace

// ---- complete

Refusal OrdersComplete::May(const Farm& farm) const {
    const auto order = Find(farm.player, Oid);
    if (Refusal refusal = MayEnd(farm, order)) return refusal;
    const bool busy = order->Build == kPier && OnBoat(farm.player);
    return busy || IsAdvert(farm.player, *order) ? Refusal(ErrorConsts::REFUSED) : Refusal();
}

Consums OrdersComplete::Price(const Farm& farm) const { return Find(farm.player, Oid)->Products; }

// At the pier, a customer adds a present to every n-th order, where n is the constant "giftEveryOrder".
Order OrdersComplete::Draw(const Farm& farm, Dice&) const {
    Order order = *Find(farm.player, Oid);
    order.Recreate = AwayFor(farm, order, &Net::Static::OrderData::RewardTime);
    order.Expire = {};
    if (order.Build == kPier &&
        GetPlayerCustomLong(farm.player, CustomKey::CounterOf(order.Customer)) + 1 >= GetConstLong(farm, "giftEveryOrder"))
        for (const Consum& gift : GetGift(farm, order.Customer)) Inventory::AddTo(order.Rewards, gift);
    return order;
}

Outcome OrdersComplete::Do(OwnFarm& farm, const Order& completed) const {
    Order& order = *Find(farm.player, Oid);
    order = completed;
    const std::int64_t served = IncPlayerCustomLong(farm, CustomKey::CounterOf(order.Customer));
    Outcome outcome;
    if (order.Build != kPier) {
        outcome.Gained = order.Rewards;
        IncPlayerDrops(farm.player, order.Rewards);
    } else if (served >= GetConstLong(farm, "giftEveryOrder")) {
        outcome.Steps.push_back({TaskType::ORDERS_GIFT, 1, order.Build});
        SetPlayerCustomLong(farm, CustomKey::CounterOf(order.Customer), 0);
    }
    outcome.Steps.push_back({TaskType::ORDERS_COMPLETE, 1, order.Build});
    return outcome;
}

// ---- watching an advert for an order's reward. The order stays open.

Refusal OrdersCompleteAdv::May(const Farm& farm) const {
    const auto order = Find(farm.player, Oid);
    // The daily limits were checked when it was drawn.
    return order && IsAdvert(farm.player, *order) ? Refusal() : ErrorConsts::REFUSED;
}

Outcome OrdersCompleteAdv::Do(OwnFarm& farm) const {
    Outcome outcome;
    for (const auto& gift : farm.player.AdvGifts)
        if (gift.Id == Oid) outcome.Gained = gift.Rewards;
    farm.player.AdvGifts.clear();
    AdvertLimits::CountWatched(farm, Advert::PierOrder);
    IncPlayerDrops(farm.player, outcome.Gained);
    return outcome;
}

// ---- skip

Refusal OrdersSkip::May(const Farm& farm) const { return MayEnd(farm, Find(farm.player, Oid)); }

Outcome OrdersSkip::Do(OwnFarm& farm) const {
    Order& order = *Find(farm.player, Oid);
    order.Rewards.clear();
    order.Recreate = AwayFor(farm, order, &Net::Static::OrderData::SkipTime);
    order.Expire.StartTime = 0;
    if (IsAdvert(farm.player, order)) {
        farm.player.AdvGifts.clear();
        SetPlayerCustomLong(farm, Custom::AdvPierOrderTimer, farm.now + AdvertLimits::Pause(farm, Advert::PierOrder));
    }
    return {.Steps = {{TaskType::ORDERS_SKIP, 1, order.Build}}};
}

// ---- the next order

Refusal OrdersRecreate::May(const Farm& farm) const {
    const auto order = Find(farm.player, Oid);
    return order && IsOver(*order, farm.now) && farm.config.FindBuild(order->Build) ? Refusal() : ErrorConsts::REFUSED;
}

ReciveDataOrderRecreate OrdersRecreate::Draw(const Farm& farm, Dice& dice) const {
    const Order& gone = *Find(farm.player, Oid);
    return DrawOrders(farm, dice, *farm.config.FindBuild(gone.Build), &gone, Adv);
}

Outcome OrdersRecreate::Do(OwnFarm& farm, const ReciveDataOrderRecreate& drawn) const {
    const auto gone = Find(farm.player, Oid);
    AddOrders(farm, drawn, gone.get(), Adv);
    if (gone->Build != kPier || IsOpen(*gone)) return {.Ordered = drawn.Orders};  // an expired order has no rewards
    IncPlayerDrops(farm.player, gone->Rewards);
    return {.Gained = gone->Rewards, .Ordered = drawn.Orders};
}

// ---- skipping the time until the next order

Refusal OrdersAxelerate::May(const Farm& farm) const {
    const auto order = Find(farm.player, Oid);
    return order && IsAway(*order, farm.now) ? Refusal() : ErrorConsts::REFUSED;
}

Consums OrdersAxelerate::Price(const Farm& farm) const { return {GetSkipPrice(farm, *Find(farm.player, Oid))}; }

Outcome OrdersAxelerate::Do(OwnFarm& farm) const {
    Timer& away = Find(farm.player, Oid)->Recreate;
    away.Duration = std::max<std::int64_t>(0, farm.now - away.StartTime);
    return {};
}

}  // namespace Requests
