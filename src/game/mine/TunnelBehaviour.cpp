#include "game/mine/TunnelBehaviour.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "base/Lookup.h"
#include "engine/Object.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TimeTexts.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/MineEvents.h"
#include "game/map/BuildingView.h"
#include "game/map/GameUI.h"
#include "game/map/Windows.h"
#include "game/mine/Mine.h"
#include "game/orders/OrderActions.h"
#include "game/production/SlotUtils.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Orders.h"

namespace {

constexpr double kMoveTime = 4;                      // seconds of a drive
constexpr std::int64_t kComesAfter = 1;              // seconds between two customers
constexpr std::int64_t kLongestPause = 60;           // the longest pause in seconds between two requests
constexpr std::string_view kVan = "paggy_and_duby";  // the customers who come with the van
constexpr int kArrowUntil = 15;                      // up to this level an arrow points to the building

std::int64_t Now() { return GameClock::Now(); }

}  // namespace

TunnelBehaviour::TunnelBehaviour(::Building& building) : BuildingBehaviour(building) {
    EventManager::AddListener<&TunnelBehaviour::Repaired>(this);
}

void TunnelBehaviour::Repaired(const E_BuildingRepair& event) {
    if (event.NewBuilding.Get() == &Building) _arrival = {Now(), std::int64_t(kMoveTime)};
}

TunnelBehaviour::OrderPtr TunnelBehaviour::CurrentOrder() const {
    return OrderUtils::FirstOf(FarmOnScreen().player, Building.Type());
}
bool TunnelBehaviour::IsInTheWay() const { return WhereIsIt().phase != Trip::Home; }

void TunnelBehaviour::Start() {
    const auto* view = View().Get<TunnelView>();
    if (!view || !view->Car || !view->Furgon || !view->HidePosition) return;
    _car = {view->Car, view->Car->WorldPosition()};
    _van = {view->Furgon, view->Furgon->WorldPosition()};
    _hidden = view->HidePosition->WorldPosition();
    _sign.emplace(Building, "icons/gift", Alive(this, [this] { Activate(); }));
    Update();
}

// ---- the drive -----------------------------------------------------------------------------------------------

Trip TunnelBehaviour::WhereIsIt() const {
    const double now = GameClock::ExactNow();
    const OrderPtr order = CurrentOrder();
    if (!order) return {Trip::Away};
    if (OrderUtils::IsOpen(*order)) return TripAt(_arrival, 0, kMoveTime, now);
    const Trip trip = TripAt(order->Recreate, kMoveTime, 0, now);
    return trip.phase == Trip::Leaving ? trip : Trip{Trip::Away};  // it stays away until the next order is there
}

void TunnelBehaviour::Update() {
    if (!_car.object) return;
    const OrderPtr order = CurrentOrder();
    const Trip trip = WhereIsIt();
    const bool van = order && order->Customer == kVan;
    const Vehicle& vehicle = van ? _van : _car;
    if (std::exchange(_shown, {van, trip.phase}) != std::pair(van, trip.phase)) {
        _car.object->SetActive(trip.phase != Trip::Away && !van);
        _van.object->SetActive(trip.phase != Trip::Away && van);
        const char* movement = trip.phase == Trip::Leaving ? "out" : trip.phase == Trip::Returning ? "home" : "idle";
        View().SetSkeletonPlayAnimation(movement, trip.phase == Trip::Home, {}, trip.done);
        if (trip.phase == Trip::Leaving || trip.phase == Trip::Returning) UIUtils::PlayOneShot("car");
    }
    const float out = trip.phase == Trip::Leaving ? trip.done : trip.phase == Trip::Returning ? 1 - trip.done : 0;
    const float way = 1 - std::cos(out * std::numbers::pi_v<float> / 2);  // slow near the building, fast near the tunnel
    vehicle.object->SetWorldPosition(vehicle.home + (_hidden - vehicle.home) * way);
}

// ---- orders --------------------------------------------------------------------------------------------------

void TunnelBehaviour::OneSecondUpdate() {
    const OrderPtr order = CurrentOrder();
    if (!order || Session::OnFriendFarm()) return;
    if (OrderUtils::IsOver(*order, Now()) && Now() >= _nextTry) Recreate();
    ShowWish();
}

// Requests the next order. As long as that fails, the pauses get longer.
void TunnelBehaviour::Recreate() {
    const auto ended = [this](bool done) {
        if (!done) return;
        _nextTry = 0, _pause = 1;
        _arrival = {Now(), kComesAfter + std::int64_t(kMoveTime)};
    };
    const bool asked = OrderUtils::Recreate(CurrentOrder(), SlotUtils::GetCenter(Building), Alive(this, ended));
    if (!asked) return;  // an earlier request about this order still waits for its answer; perhaps it was completed in time
    _nextTry = Now() + _pause;
    _pause = std::min(kLongestPause, _pause * 2);
}

// Shows what the customer wants. If that is several things, it shows one that the player lacks.
void TunnelBehaviour::ShowWish() {
    const OrderPtr order = CurrentOrder();
    if (!order || !_sign) return;
    const Farm farm = MyFarm();
    const bool waits = !IsInTheWay() && !order->Products.empty(), covered = OrderUtils::IsCovered(farm, *order);
    if (waits) {
        const auto missing =
            std::ranges::find_if(order->Products, [&](const auto& one) { return !ProjectUtils::IsEnough(farm, one); });
        const auto& wish = missing == order->Products.end() ? FirstOf(order->Products) : *missing;
        if (const auto* product = farm.config.FindProduct(wish.Type)) _sign->SetIcon(ProjectUtils::GetIcon(*product), covered);
    }
    _sign->Show(waits, covered && GameUI::CanShowUiIndicator(Building, kArrowUntil));
}

void TunnelBehaviour::Activate() {
    const OrderPtr order = CurrentOrder();
    if (!order) return;
    if (IsInTheWay()) {
        if (WhereIsIt().phase != Trip::Away || !OrderUtils::IsAway(*order, Now())) return;  // the vehicle is driving
        if (ProjectUtils::GetConstDouble("tunnelAccelerateEnable") >= 1) {
            Windows::CloseAll();
            return OpenOrderProcess(Building);
        }
        const std::string time = ProjectUtils::ParseTimeGood(OrderUtils::GetTimeLeft(*order, Now()), true);
        return ShowText(LocalizeManager::Get("road.skipClick", {{"time", time}}));
    }
    if (!OrderUtils::IsToDo(order)) return;
    Select();
    DialogSystem::Open("DialogTunnelRoad");
}

void TunnelBehaviour::Complete(Callback<> sent) {
    const OrderPtr order = CurrentOrder();
    if (!order) return;
    OrderUtils::Complete(order, SlotUtils::GetCenter(Building), std::move(sent), [self = Ref(*this)](bool done) {
        if (!done) return;
        if (self) self->SeeOff(float(kMoveTime));
        EventManager::TriggerEvent(E_TunnelRoadOrderComplete{});
    });
}

void TunnelBehaviour::Skip() {
    const OrderPtr order = CurrentOrder();
    if (order && OrderUtils::Skip(order, SlotUtils::GetCenter(Building), {})) DialogSystem::CloseAll(true);
}

void TunnelBehaviour::Axelerate() {
    if (const OrderPtr order = CurrentOrder()) OrderUtils::Axelerate(order, SlotUtils::GetCenter(Building), {});
}

void TunnelView::Read(const AddonParts& parts) {
    Car = parts.Find("Car"), Furgon = parts.Find("Furgon"), AxelerateAnchor = parts.Find("AxelerateAnchor");
    HidePosition = parts.Find("HidePosition"), RewardPoint = parts.Find("RewardPoint");
}

template Component& AddNamed<TunnelView>(Object&);
