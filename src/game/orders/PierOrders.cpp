#include "game/orders/PierOrders.h"

#include <algorithm>

#include "game/core/DataStoreManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Session.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Orders.h"

namespace PierOrders {

namespace {

constexpr std::int64_t kFree = -1;

struct CustomerColor {
    std::string_view customer;
    Color color;
};
constexpr CustomerColor kColors[] = {
    {"alfred", {0.91f, 0.79f, 0.26f}},
    {"gustav", {0.57f, 1, 0.39f}},
    {"nicolas", {0.5f, 0.76f, 0.9f}},
};
constexpr Color kAdvert{0.98f, 0.33f, 0.5f};

}  // namespace

Color ColorOf(const Net::AuthResponse::Order& order) {
    if (OrderUtils::IsAdvert(MyFarm().player, order)) return kAdvert;
    for (const CustomerColor& row : kColors)
        if (row.customer == order.Customer) return row.color;
    return {};
}

std::vector<OrderPtr> ByPlace() {
    std::vector<OrderPtr> orders(kPlaces);
    const auto* data = DataStoreManager::Instance().Data();
    if (!data || Session::OnFriendFarm()) return orders;
    for (const auto& [place, id] : data->PierOrdersBinding)
        if (place >= 0 && place < kPlaces && id != kFree) orders[std::size_t(place)] = OrderUtils::Find(MyFarm().player, id);
    return orders;
}

void Rebind() {
    auto* data = DataStoreManager::Instance().Data();
    if (!data) return;
    auto& places = data->PierOrdersBinding;
    const auto before = places;
    const auto orders = OrderUtils::OrdersOf(MyFarm().player, OrderUtils::kPier);
    const auto holds = [](const auto& orders, std::int64_t id) {
        return std::any_of(orders.begin(), orders.end(), [id](const auto& order) { return order->Id == id; });
    };
    for (std::int64_t place = 0; place < std::ssize(orders); ++place) places.emplace(place, kFree);
    std::vector<std::int64_t> free, stillFree;  // places that have just lost their orders, and places that had none
    for (auto& [place, id] : places)
        if (id == kFree)
            stillFree.push_back(place);
        else if (!holds(orders, id))
            id = kFree, free.push_back(place);
    free.insert(free.end(), stillFree.begin(), stillFree.end());
    auto next = free.begin();
    for (const auto& order : orders)
        if (next != free.end() && std::ranges::none_of(places, [&](const auto& place) { return place.second == order->Id; }))
            places[*next++] = order->Id;
    if (places != before) DataStoreManager::Instance().DataSave(false);
}

}  // namespace PierOrders
