#include "game/orders/PierOrdersBoard.h"

#include <utility>

#include "engine/draw/Renderer.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/orders/PierOrders.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Orders.h"

void PierOrdersBoard::Start() {
    if (const auto* pier = Get<PierView>()) _places = pier->Orders;
    EventManager::AddListener<E_OrdersUpdate, &PierOrdersBoard::Redraw>(this);
    EventManager::AddListener<E_ChangeStorageCapacity, &PierOrdersBoard::Redraw>(this);
}

void PierOrdersBoard::LateUpdate() {
    if (!std::exchange(_dirty, false)) return;
    const auto orders = PierOrders::ByPlace();
    for (std::size_t i = 0; i < _places.size(); ++i) {
        if (!_places[i]) continue;
        const bool taken = i < orders.size() && orders[i];
        _places[i]->SetActive(taken);
        if (taken) Draw(*_places[i], *orders[i]);
    }
}

void PierOrdersBoard::Draw(Object& place, const Net::AuthResponse::Order& order) {
    const Farm farm = MyFarm();
    const bool open = OrderUtils::IsOpen(order);
    const auto show = [&](const char* part, bool shown) {
        Object& object = *place.Find(part);
        object.SetActive(shown);
        return &object;
    };
    show("crate", open)->Get<SpriteRenderer>()->SetTint(PierOrders::ColorOf(order));
    show("skipped", OrderUtils::IsSkipped(order));
    show("tick", open && (OrderUtils::IsAdvert(farm.player, order) || OrderUtils::IsCovered(farm, order)));
}

void PierView::Read(const AddonParts& parts) { LoadingPoint = parts.Find("LoadingPoint"), Orders = parts.All("Orders"); }

template Component& AddNamed<PierView>(Object&);
