#include "game/orders/BoatPierBehaviour.h"

#include "engine/ui/Pointer.h"
#include "game/core/EventManager.h"
#include "game/core/FlyingGoods.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Stage.h"
#include "game/core/TutorialBase.h"
#include "game/core/Vibration.h"
#include "game/core/events/AppEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/map/Act.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/ViewAddons.h"
#include "game/orders/BoatTrip.h"
#include "game/orders/OrderActions.h"
#include "game/orders/PierOrders.h"
#include "game/orders/PierOrdersBoard.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/UIUtils.h"
#include "records/Player.h"
#include "records/requests/Progress.h"
#include "rules/Constants.h"
#include "rules/Orders.h"

namespace {

constexpr double kMoveTime = 5;           // seconds for leaving, and for coming back
constexpr std::int64_t kRetry = 5;        // seconds until the server is asked again
constexpr int kArrowUntil = 6;            // up to this level an arrow shows that an order can be completed
constexpr std::int64_t kGuidedUntil = 4;  // up to this level the guide's arrow may replace that one

Net::AuthResponse::Player& Me() { return MyFarm().player; }
std::int64_t Now() { return GameClock::Now(); }

// Returns the name of a skin of the customer's boat. Those of Gustav's boat have no prefix.
std::string Skin(const std::string& customer, std::string_view look) {
    return (customer.empty() || customer == "gustav" ? "" : customer + "_") + std::string(look);
}

}  // namespace

BoatPierBehaviour* BoatPierBehaviour::Here() { return BuildingUtils::GetBehaviourByBuildingType<BoatPierBehaviour>("pier"); }

// The orders are the player's own: on a friend's farm the boat just lies at the pier.
BoatPierBehaviour::OrderPtr BoatPierBehaviour::Current() const {
    return Session::OnFriendFarm() ? nullptr : OrderUtils::OnBoat(Me());
}
bool BoatPierBehaviour::IsInTheWay() const {
    const OrderPtr current = Current();
    return current && OrderUtils::IsAway(*current, Now());
}
bool BoatPierBehaviour::IsReward() const {
    const OrderPtr current = Current();
    return current && !OrderUtils::IsAway(*current, Now());
}

void BoatPierBehaviour::Start() {
    EventManager::AddListener<E_ApplicationOnFocus, &BoatPierBehaviour::OnEnable>(this);
    const Ref<Game> game = Game::Here();
    if (game && !game->IsRepairedBoatPier) {
        _firstArrival = {Now(), std::int64_t(kMoveTime)};
        Stage::Hold(float(kMoveTime) + 1);  // one more, because timers count whole seconds
    }
    PierOrders::Rebind();
    View().Host().Add<PierOrdersBoard>();
    ShowBoat(true);
}

void BoatPierBehaviour::Activate() {
    if (_firstArrival.StartTime) return;
    if (IsReward()) return Recreate();
    Select();
    DialogSystem::Open("DialogBoatPier");
}

// ---- the boat ----------------------------------------------------------------------------------------------

BoatPierBehaviour::Boat BoatPierBehaviour::WhereIsIt() const {
    const double now = double(Now());
    if (_firstArrival.StartTime) return {"box_open", TripAt(_firstArrival, 0, kMoveTime, now)};
    const OrderPtr order = Current();
    if (!order) return {Skin(_owner, "box_open"), {}};
    const Trip trip = TripAt(order->Recreate, kMoveTime, kMoveTime, now);
    const bool gift = ProjectUtils::GetPlayerCustomLong(Me(), CustomKey::CounterOf(order->Customer)) <= 0;
    const bool full = trip.phase == Trip::Home || trip.phase == Trip::Returning;
    return {Skin(order->Customer, !full ? "box_closed" : gift ? "gold_gift" : "gold"), trip};
}

void BoatPierBehaviour::ShowBoat(bool anew) {
    if (_loading) return;
    if (const OrderPtr order = Current()) _owner = order->Customer;
    const Boat boat = WhereIsIt();
    if (!anew && _shown == boat.trip.phase) return;
    const bool moves = _shown && !anew;
    const auto before = std::exchange(_shown, boat.trip.phase);
    View().SetSkeletonSkin(boat.skin);
    ShowTrip(View(), boat.trip, moves ? before : std::nullopt);
    if (boat.trip.phase == Trip::Leaving && moves) UIUtils::PlayOneShot("boat_1"), Stage::Hold(float(kMoveTime));
    if (boat.trip.phase == Trip::Returning && (moves || _firstArrival.StartTime)) UIUtils::PlayOneShot("boat_2");
    if (boat.trip.phase == Trip::Home && moves)
        if (const Ref<TutorialBase> tutorial = Global::Instance()->Tutorial; tutorial && IsReward()) tutorial->BoatArrived();
}

void BoatPierBehaviour::OneSecondUpdate() {
    if (_firstArrival.StartTime && ProjectUtils::IsExpired(_firstArrival, Now())) {
        _firstArrival = {};
        if (const Ref<Game> game = Game::Here()) game->IsRepairedBoatPier = true;
    }
    ShowBoat(false);
    if (_firstArrival.StartTime) return;
    RecreateSkipped();
    const Ref<TutorialBase> tutorial = Global::Instance()->Tutorial;
    if (Me().Level <= kGuidedUntil && tutorial && tutorial->IsBlockBoatPierIndicator()) return;
    const Farm farm = MyFarm();
    _canFill = false;
    for (const OrderPtr& order : OrderUtils::OrdersOf(farm.player, OrderUtils::kPier))
        _canFill = _canFill || (OrderUtils::IsOpen(*order) && !OrderUtils::IsAdvert(farm.player, *order) &&
                                OrderUtils::IsCovered(farm, *order));
    ShowArrow();
}

void BoatPierBehaviour::ShowArrow() {
    const bool free = !Current() && _canFill && GameUI::CanShowUiIndicator(Building, kArrowUntil);
    GameUI::ShowUiIndicator(_arrow, Building, IsReward() || free);
}

Vec3 BoatPierBehaviour::LoadingPlace() const {
    const auto* pier = View().Get<PierView>();
    return pier && pier->LoadingPoint ? pier->LoadingPoint->WorldPosition() : View().Host().WorldPosition() + View().CenterObject;
}

// The goods fall into the boat, then it leaves.
void BoatPierBehaviour::Load(const OrderPtr& order) {
    const auto* pier = View().Get<PierView>();
    if (!pier || !pier->LoadingPoint || order->Products.empty()) return ShowBoat(true);
    SeeOff(float(kMoveTime));
    View().SetSkeletonSkin(Skin(order->Customer, "box_open"));
    _loading = true;
    LoadProducts(order->Products, *pier->LoadingPoint, Alive(this, [this] {
                     _loading = false;
                     _shown = Trip::Home;
                     ShowBoat(false);
                 }));
}

// ---- orders ------------------------------------------------------------------------------------------------

void BoatPierBehaviour::Complete(const OrderPtr& order, Callback<> sent) {
    const auto send = [this, order, sent] {
        OrderUtils::Complete(order, LoadingPlace(), sent, [self = Ref(*this), order](bool done) {
            if (!done) return;
            EventManager::TriggerEvent(E_CompletePierOrder{});
            if (self) self->Load(order);
        });
    };
    Current() ? Recreate(Alive(this, send)) : send();
}

void BoatPierBehaviour::CompleteAdv(const OrderPtr& order) {
    DialogSystem::CloseAll(true);
    StartRoutine(View(), PayForAdvert(order));
}
// Waits until another action on the same order has its answer: before that no request can be sent, and the player would have
// watched the advert for nothing.
Routine BoatPierBehaviour::PayForAdvert(OrderPtr order) {
    co_await Until([order] { return !IsAsked(Requests::AloneOf(order->Id)); });
    OrderUtils::CompleteAdv(order, LoadingPlace(), {});
}
bool BoatPierBehaviour::Skip(const OrderPtr& order) { return OrderUtils::Skip(order, LoadingPlace(), {}); }

void BoatPierBehaviour::Recreate(Callback<> done, std::optional<Vec3> onScreen) {
    if (!IsReward()) return;
    const auto collected = [self = Ref(*this), done](bool agreed) {
        if (!agreed) return;
        EventManager::TriggerEvent(E_RecreatePierOrder{});
        if (self) self->ShowBoat(true);
        done();
    };
    if (!OrderUtils::Recreate(Current(), onScreen.value_or(LoadingPlace()), collected, onScreen.has_value())) return;
    EventSystem::AwaitPause();  // the next tap on the pier would open the window
    Vibration::VibrateShort();
}

// Skipped orders are replaced without a tap.
void BoatPierBehaviour::RecreateSkipped() {
    if (Session::OnFriendFarm() || Now() < _nextTry) return;
    for (const OrderPtr& order : OrderUtils::OrdersOf(Me(), OrderUtils::kPier)) {
        if (!OrderUtils::IsSkipped(*order) || OrderUtils::IsAway(*order, Now())) continue;
        const auto ended = [this](bool done) {
            if (done) _nextTry = 0;
        };
        if (OrderUtils::Recreate(order, LoadingPlace(), Alive(this, ended))) _nextTry = Now() + kRetry;
    }
}
