#include "game/orders/OrderActions.h"

#include "game/adverts/AdvertisingManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/Vibration.h"
#include "game/core/events/ProgressEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/map/Act.h"
#include "game/orders/PierOrders.h"
#include "game/services/AnalyticsManager.h"
#include "game/services/Resources.h"
#include "game/ui/DialogSystem.h"
#include "records/Player.h"
#include "records/requests/Progress.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Orders.h"

namespace OrderUtils {

namespace {

// How the statistics name those who take orders.
struct Giver {
    std::string_view build;
    OrderTraders trader;
    ActionGroup group;
    ActionName sold, reward;
};
constexpr Giver kGivers[] = {
    {"irma", OrderTraders::irma, ActionGroup::boat, ActionName::boat_sell, ActionName::boat_reward},
    {"lucas", OrderTraders::lucas, ActionGroup::boat, ActionName::boat_sell, ActionName::boat_reward},
    {"pier", OrderTraders::pier, ActionGroup::pier, ActionName::pier_sell, ActionName::pier_reward},
    {"tunnel_road", OrderTraders::tunnel, ActionGroup::tunnel, ActionName::tunnel_sell, ActionName::tunnel_reward},
};
const Giver& GiverOf(const Order& order) {
    for (const Giver& giver : kGivers)
        if (giver.build == order.Build) return giver;
    return kGivers[0];
}

void Report(const Order& order, OrderStatus status, bool advert) {
    if (auto* analytics = AnalyticsManager::Instance())
        analytics->Events_TradeOrders(GiverOf(order).trader, status, advert ? "advertising" : order.Customer,
                                      order.IsProbModified);
}
void Report(const Order& order, OrderStatus status) { Report(order, status, IsAdvert(MyFarm().player, order)); }

void ReportRewards(const Order& order, const Outcome& outcome) {
    if (!outcome.Gained.empty()) ReportGained(GiverOf(order).group, GiverOf(order).reward, outcome.Gained, {.Order = &order});
}

}  // namespace

void Complete(const OrderPtr& order, Vec3 from, Callback<bool> ended) {
    ProjectUtils::IsSpentLastProduct(order->Products, [order, from, ended](bool goOn) {
        if (!goOn) return;
        const auto sent = [] {
            Vibration::VibrateShort();
            DialogSystem::CloseAll(true);
        };
        const auto bought = [order, sent](const ProjectUtils::Consums& goods) {
            ReportBought(GiverOf(*order).group, goods, {.Order = order.get()});
            sent();
        };
        const bool enough = ProjectUtils::CheckIsCanBuy(order->Products);
        const auto asked =
            Act(Requests::OrdersComplete{order->Id}, {.From = from, .CanDropLuckyCoin = true, .Bought = bought},
                [order, ended](const Outcome* outcome) {
                    if (!outcome) return ended(false);
                    Report(*order, OrderStatus::complete);
                    ReportSpent(GiverOf(*order).group, GiverOf(*order).sold, order->Products, {.Order = order.get()});
                    ReportRewards(*order, *outcome);
                    ended(true);
                    EventManager::TriggerEvent(E_OrdersUpdate{});
                });
        if (asked && enough) sent();
    });
}

bool CompleteAdv(const OrderPtr& order, Vec3 from, Callback<bool> ended) {
    DialogSystem::CloseAll(true);
    const How how{.From = from, .CanDropLuckyCoin = true};
    return bool(Act(Requests::OrdersCompleteAdv{order->Id}, how, [order, ended](const Outcome* outcome) {
        if (outcome) {
            Report(*order, OrderStatus::complete, true);
            ReportRewards(*order, *outcome);
            EventManager::TriggerEvent(E_OrdersUpdate{});
        }
        ended(outcome != nullptr);
    }));
}

bool Skip(const OrderPtr& order, Vec3 from, Callback<bool> ended) {
    const bool advert = IsAdvert(MyFarm().player, *order);
    return bool(Act(Requests::OrdersSkip{order->Id}, {.From = from}, [order, ended, advert](const Outcome* outcome) {
        if (outcome) {
            Report(*order, OrderStatus::reject, advert);
            EventManager::TriggerEvent(E_OrderSkip{order});
            EventManager::TriggerEvent(E_OrdersUpdate{});
        }
        ended(outcome != nullptr);
    }));
}

bool Recreate(const OrderPtr& order, Vec3 from, Callback<bool> ended) {
    auto* adverts = AdvertisingManager::Instance();
    const Requests::OrdersRecreate request{order->Id, adverts && adverts->IsRewardedReady()};
    return bool(Act(request, {.From = from, .CanDropLuckyCoin = true}, [order, ended](const Outcome* outcome) {
        if (outcome) {
            ReportRewards(*order, *outcome);
            if (IsOpen(*order)) Report(*order, OrderStatus::time_is_over);
            if (order->Build == OrderUtils::kPier) PierOrders::Rebind();
            for (const auto& fresh : OrdersOf(MyFarm().player, order->Build))
                if (fresh->Id > order->Id) Report(*fresh, OrderStatus::generate);
            EventManager::TriggerEvent(E_OrdersUpdate{});
        }
        ended(outcome != nullptr);
    }));
}

bool Axelerate(const OrderPtr& order, Vec3 from, Callback<bool> ended) {
    const Farm farm = MyFarm();
    const auto price = GetSkipPrice(farm, *order);
    return bool(Act(Requests::OrdersAxelerate{order->Id, GetTimeLeft(*order, farm.now)}, {.From = from, .PayLater = true},
                    [order, price, ended](const Outcome* outcome) {
                        if (outcome) ReportSpent(GiverOf(*order).group, ActionName::speed_up, {price}, {.Order = order.get()});
                        ended(outcome != nullptr);
                    }));
}

}  // namespace OrderUtils
