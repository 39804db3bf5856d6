#include "game/orders/OrderActions.h"

#include <map>

#include "engine/ui/Label.h"
#include "game/adverts/AdvertisingManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameClock.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/TimeTexts.h"
#include "game/core/Vibration.h"
#include "game/core/events/ProgressEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/map/Act.h"
#include "game/orders/PierOrders.h"
#include "records/Player.h"
#include "records/requests/Progress.h"
#include "records/static/Orders.h"
#include "rules/Constants.h"
#include "rules/Orders.h"

namespace OrderUtils {

bool IsToDo(const OrderPtr& order) { return order && IsOpen(*order) && !IsAsked(Requests::AloneOf(order->Id)); }

void Complete(const OrderPtr& order, Vec3 from, Callback<> sent, Callback<bool> ended) {
    const auto leaves = [sent] {
        Vibration::VibrateShort();
        sent();
    };
    ProjectUtils::IsSpentLastProduct(order->Products, [order, from, ended, leaves](bool goOn) {
        if (!goOn) return;
        // The pier's boat takes one order at a time. Until the answer, its orders don't show that it is busy.
        const std::string boat = order->Build == kPier ? "the pier's boat" : "";
        Act(Requests::OrdersComplete{order->Id}, {.From = from, .CanDropLuckyCoin = true, .Alone = boat, .Sent = leaves},
            [ended](const Outcome* outcome) {
                ended(outcome != nullptr);
                if (outcome) EventManager::TriggerEvent(E_OrdersUpdate{});
            });
    });
}

bool CompleteAdv(const OrderPtr& order, Vec3 from, Callback<bool> ended) {
    const How how{.From = from, .CanDropLuckyCoin = true};
    return bool(Act(Requests::OrdersCompleteAdv{order->Id}, how, [ended](const Outcome* outcome) {
        if (outcome) EventManager::TriggerEvent(E_OrdersUpdate{});
        ended(outcome != nullptr);
    }));
}

bool Skip(const OrderPtr& order, Vec3 from, Callback<bool> ended) {
    return bool(Act(Requests::OrdersSkip{order->Id}, {.From = from}, [order, ended](const Outcome* outcome) {
        if (outcome) {
            EventManager::TriggerEvent(E_OrderSkip{order});
            EventManager::TriggerEvent(E_OrdersUpdate{});
        }
        ended(outcome != nullptr);
    }));
}

bool Recreate(const OrderPtr& order, Vec3 from, Callback<bool> ended, bool isUI) {
    auto* adverts = AdvertisingManager::Instance();
    const Requests::OrdersRecreate request{order->Id, adverts && adverts->IsRewardedReady()};
    return bool(Act(request, {.From = from, .IsUI = isUI, .CanDropLuckyCoin = true}, [order, ended](const Outcome* outcome) {
        if (outcome) {
            if (order->Build == OrderUtils::kPier) PierOrders::Rebind();
            EventManager::TriggerEvent(E_OrdersUpdate{});
        }
        ended(outcome != nullptr);
    }));
}

bool Axelerate(const OrderPtr& order, Vec3 from, Callback<bool> ended) {
    return bool(Act(Requests::OrdersAxelerate{order->Id, GetTimeLeft(*order, MyFarm().now)}, {.From = from, .PayLater = true},
                    [ended](const Outcome* outcome) { ended(outcome != nullptr); }));
}

void TellOfSkipping(Label& hint, const Net::AuthResponse::Order& order) {
    const Farm farm = MyFarm();
    const auto* row = TemplateOf(farm.config, order);
    const bool told = row && farm.player.Level >= kSkipsFrom && !IsAdvert(farm.player, order) && !IsCovered(farm, order);
    hint.Host().SetActive(told);
    if (told) hint.SetKey("customer.skip", {{"time", ProjectUtils::ParseTimeGood(row->SkipTime)}});
}

// Each new order of a customer takes the next one of their sentences and keeps it until the game is closed. The first sentence
// depends on the time of day, so that an order which waits for hours has something new to say in the next session. Customers
// who haven't been served yet begin with their greeting.
std::string GetWords(const Net::AuthResponse::Order& order) {
    struct Talk {
        std::map<std::int64_t, std::int64_t> Turns;             // by order
        std::map<std::string, std::int64_t, std::less<>> Next;  // by customer
    };
    static std::map<std::int64_t, Talk> talks;  // by player
    auto& [turns, next] = talks[MyFarm().player.ShortUid];
    const auto [turn, isNew] = turns.try_emplace(order.Id);
    if (isNew) {
        constexpr std::int64_t kVisit = 6 * 3600;  // seconds
        const bool isKnown = HasServed(MyFarm().player, order.Customer);
        turn->second =
            next.try_emplace(order.Customer, isKnown ? order.Id % 1000 + GameClock::Now() / kVisit : 0).first->second++;
    }
    return LocalizeManager::InTurn("customer.replic." + order.Customer, turn->second);
}

std::string GetThanks(const Net::AuthResponse::Order& order) {
    const std::string key = "customer.thanks." + order.Customer;
    const std::int64_t served = ProjectUtils::GetPlayerCustomLong(MyFarm().player, CustomKey::CounterOf(order.Customer));
    return LocalizeManager::Has(key) ? LocalizeManager::InTurn(key, served - 1) : "";
}

}  // namespace OrderUtils
