#include "game/orders/PaddlerBehaviour.h"

#include "base/EnumerableEx.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Stage.h"
#include "game/core/TimeTexts.h"
#include "game/core/TutorialBase.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/map/AlertItem.h"
#include "game/map/BuildingView.h"
#include "game/map/GameUI.h"
#include "game/orders/OrderActions.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/Remark.h"
#include "game/ui/WindowClass.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Inventory.h"
#include "rules/Orders.h"

namespace {

constexpr double kMoveTime = 10;     // seconds for paddling away, and for coming back
constexpr std::int64_t kRetry = 5;   // seconds until the server is asked again
constexpr Vec3 kWishPlace{0, 3, 0};  // above the visitor's head
constexpr int kArrowUntil = 5;       // up to this level an arrow shows that the order can be completed

std::int64_t Now() { return GameClock::Now(); }

bool GuideLetsCome(const Building& paddler) {
    const Ref<TutorialBase> guide = Global::Instance()->Tutorial;
    return !guide || guide->IsPaddlerReady(paddler);
}

}  // namespace

PaddlerBehaviour::OrderPtr PaddlerBehaviour::Order() const { return OrderUtils::FirstOf(MyFarm().player, Building.Type()); }

bool PaddlerBehaviour::IsInTheWay() const {
    const OrderPtr order = Order();
    return order && OrderUtils::IsAway(*order, Now());
}

void PaddlerBehaviour::Start() {
    const auto* view = View().Get<PaddlerView>();
    if (!view || !view->MovedObject || !view->MoveHidePoint) return;
    _figure = view->MovedObject;
    _home = _figure->WorldPosition();
    _away = view->MoveHidePoint->WorldPosition();
    _wish = AlertItem::Make(&View().Host()).SetOnClickHandler([this] { Activate(); });
    _wish->Host().SetWorldPosition(_home + kWishPlace);

    _waitsForGuide = !GuideLetsCome(Building);
    if (!_waitsForGuide) EventManager::TriggerEvent(E_PaddlerBehaviourStart{Building});
    EventManager::AddListener<E_ChangeMainConsum, &PaddlerBehaviour::RedrawAlerts>(this);
    EventManager::AddListener<E_OrdersUpdate, &PaddlerBehaviour::RedrawAlerts>(this);
}

// Starts the first visit when the guide allows it.
void PaddlerBehaviour::ComeWhenReady() {
    if (!_waitsForGuide || !GuideLetsCome(Building)) return;
    _waitsForGuide = false;
    _firstArrival = {Now(), std::int64_t(kMoveTime)};
}

// ---- the visitor's position --------------------------------------------------------------------------------

Trip PaddlerBehaviour::WhereIsIt() const {
    const double now = GameClock::ExactNow();
    if (Session::OnFriendFarm()) return {};
    if (_waitsForGuide) return {Trip::Away};
    if (_firstArrival.StartTime) return TripAt(_firstArrival, 0, kMoveTime, now);
    const OrderPtr order = Order();
    if (!order || OrderUtils::IsOpen(*order)) return {};
    const Trip trip = TripAt(order->Recreate, kMoveTime, kMoveTime, now);
    // The visitor is back, but only counts as such when the next order is there.
    return trip.phase == Trip::Home ? Trip{Trip::Returning, 1} : trip;
}

void PaddlerBehaviour::Update() {
    if (!_figure) return;
    const Trip trip = WhereIsIt();
    if (_phase != trip.phase) Enter(trip.phase);
    if (trip.phase == Trip::Home) return;
    const float way = trip.phase == Trip::Leaving ? trip.done : trip.phase == Trip::Returning ? 1 - trip.done : 1;
    _figure->SetWorldPosition(_home + (_away - _home) * way);
    if (_firstArrival.StartTime && trip.done >= 0.5f && !std::exchange(_cameHalfWay, true))
        EventManager::TriggerEvent(E_PaddlerIsCome{StaticData()});
}

void PaddlerBehaviour::Enter(Trip::Phase phase) {
    const bool arrived = _firstArrival.StartTime && phase == Trip::Home;
    const bool comes = phase == Trip::Returning && !_firstArrival.StartTime && _phase;
    _phase = phase;
    switch (phase) {
        case Trip::Home:
            _figure->SetWorldPosition(_home);
            Idle(0);
            break;
        case Trip::Leaving: View().SetSkeletonPlayAnimation("move_down", true); break;
        case Trip::Away: View().SetSkeletonPlayAnimation("idle", true); break;
        case Trip::Returning: View().SetSkeletonPlayAnimation("move_up", true); break;
    }
    if (arrived) _firstArrival = {};
    RedrawAlerts();
    if (comes) EventManager::TriggerEvent(E_PaddlerIsCome{StaticData()});
    if (arrived) EventManager::TriggerEvent(E_PaddlerIsReady{StaticData()});
}

// The visitor waves now and then.
void PaddlerBehaviour::Idle(int loops) {
    if (_phase != Trip::Home) return;
    if (loops > 0) return View().SetSkeletonPlayAnimation("idle", false, Alive(this, [this, loops] { Idle(loops - 1); }));
    View().SetSkeletonPlayAnimation("wave", false, Alive(this, [this] { Idle(int(EnumerableEx::SharedDice().Between(2, 4))); }));
}

void PaddlerBehaviour::OneSecondUpdate() {
    ComeWhenReady();
    const OrderPtr order = Order();
    if (order && OrderUtils::IsOver(*order, Now()) && Now() >= _nextTry && !Session::OnFriendFarm() &&
        OrderUtils::Recreate(order, View().Host().WorldPosition(), {}))
        _nextTry = Now() + kRetry;  // if nothing could be sent, it is tried again in the next second
    ShowArrow();
}

// ---- the order ---------------------------------------------------------------------------------------------

void PaddlerBehaviour::RedrawAlerts() {
    if (!_wish) return;
    const Farm farm = MyFarm();
    const OrderPtr order = Order();
    const bool asks = _phase == Trip::Home && order && OrderUtils::IsOpen(*order) && !order->Products.empty() &&
                      !Session::OnFriendFarm();  // Order() is the player's own, not the friend's
    _wish->Host().SetActive(asks);
    if (!asks) return;
    const auto* product = farm.config.FindProduct(order->Products[0].Type);
    if (product) _wish->SetIconSprite(Sprites::Get(ProjectUtils::GetIcon(*product)));
    _canGive = ProjectUtils::IsEnough(farm, order->Products[0]);
    _wish->SetCompletionMark(_canGive);
}

void PaddlerBehaviour::ShowArrow() {
    const Ref<TutorialBase> tutorial = Global::Instance()->Tutorial;
    const bool hidden = tutorial && tutorial->CanShowIndicatorOnLucas();  // the name says the opposite
    const bool shown = !hidden && _phase == Trip::Home && _wish && _wish->Host().ActiveSelf() && _canGive &&
                       GameUI::CanShowUiIndicator(Building, kArrowUntil);
    GameUI::ShowUiIndicator(_arrow, Building, shown);
}

void PaddlerBehaviour::Activate() {
    const OrderPtr order = Order();
    if (order && IsInTheWay())
        return ShowText(LocalizeManager::Get(
            "road.skipClick", {{"time", ProjectUtils::ParseTimeGood(OrderUtils::GetTimeLeft(*order, Now()), true)}}));
    if (_phase != Trip::Home || !OrderUtils::IsToDo(order)) return;
    Select();
    DialogSystem::Open(Building.Type() == "irma" ? "DialogIrma" : "DialogLucas");
}

void PaddlerBehaviour::Complete(Callback<> sent) {
    const OrderPtr order = Order();
    if (!order) return;
    const Vec3 from = View().Host().WorldPosition() + View().CenterObject;
    OrderUtils::Complete(order, from, std::move(sent), [self = Ref(*this), order](bool done) {
        constexpr float kTurnsRound = 2, kPays = 1.6f;  // seconds
        if (!done) return;
        Stage::Hold(kTurnsRound);
        if (self) self->RedrawAlerts();
        if (const std::string thanks = OrderUtils::GetThanks(*order); !thanks.empty() && GameUI::Here()) {
            auto& remark = GameUI::Here()->Host().Need<Remark>("Remark");
            GameUI::Here()->Invoke("thanks", kPays, [&remark, order, thanks] { remark.Say(order->Customer, thanks); });
        }
        EventManager::TriggerEvent(E_CompleteOrder{OrderUtils::TemplateOf(MyFarm().config, *order)});
    });
}

void PaddlerBehaviour::Skip() {
    const OrderPtr order = Order();
    if (order && OrderUtils::Skip(order, View().Host().WorldPosition() + View().CenterObject, {})) DialogSystem::CloseAll(true);
}

void PaddlerView::Read(const AddonParts& parts) {
    MoveHidePoint = parts.Find("MoveHidePoint"), MovedObject = parts.Find("MovedObject");
}

template Component& AddNamed<PaddlerView>(Object&);
