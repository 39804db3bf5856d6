#include "game/sea/LighthouseBehaviour.h"

#include <utility>

#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/map/Act.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/GameUI.h"
#include "game/map/RegionGate.h"
#include "game/map/Windows.h"
#include "game/production/SlotUtils.h"
#include "game/sea/BoxFilling.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/UIUtils.h"
#include "records/Player.h"
#include "records/requests/Sea.h"
#include "rules/Buildings.h"
#include "rules/Tickets.h"
#include "rules/Timers.h"

using namespace LighthouseUtils;

namespace {

constexpr std::int64_t kMoveTime = 9;  // seconds of a drive
constexpr float kLate = 0.2f;          // a share of a drive: if more has passed, the game has slept meanwhile
constexpr int kArrowUntil = 10;        // up to this level an arrow points to the building

const Lighthouse& Mine() { return *MyFarm().player.Lighthouse; }
std::int64_t Now() { return GameClock::Now(); }

std::string Departure(const Lighthouse& order) {
    const Train train = TrainOf(order);
    return "start" + std::to_string(train.Carriages) + (train.IsLastLoaded ? "full" : "empty");
}

}  // namespace

LighthouseBehaviour::LighthouseBehaviour(::Building& building) : BuildingBehaviour(building) {
    EventManager::AddListener<&LighthouseBehaviour::Repaired>(this);
}

LighthouseBehaviour* LighthouseBehaviour::Here() {
    return BuildingUtils::GetBehaviourByBuildingType<LighthouseBehaviour>("lighthouse");
}

bool LighthouseBehaviour::IsOpen() { return LighthouseUtils::IsOpen(MyFarm()); }

bool LighthouseBehaviour::IsInTheWay() const { return PhaseOf(Mine(), Now()) == Phase::InTheWay; }
bool LighthouseBehaviour::IsReward() const { return PhaseOf(Mine(), Now()) == Phase::Back && !Mine().Rewards.empty(); }

bool LighthouseBehaviour::IsDialogShowOnActivate() const {
    const Lighthouse& order = Mine();
    if (!IsOpen()) return false;
    if (IsReward()) return true;
    const bool comes = WhereIsIt().trip.phase != Trip::Home && order.Filled == 0;  // the first truck of an order
    return PhaseOf(order, Now()) == Phase::Filling && order.Filled < std::ssize(order.Boxes) && !comes;
}

// ---- the truck ---------------------------------------------------------------------------------------------

LighthouseBehaviour::Drive LighthouseBehaviour::WhereIsIt() const {
    const Farm farm = FarmOnScreen();
    const Lighthouse& order = *farm.player.Lighthouse;
    const double now = GameClock::ExactNow();
    const bool loaded = !order.Rewards.empty() || order.Filled % kBoxesInCarriage > 0;
    const std::string home = loaded ? "arrive1reward" : "arrive1empty";
    if (const Trip comes = TripAt(_arrival, 0, kMoveTime, now); comes.phase == Trip::Returning) return {home, comes};
    const Trip trip = TripAt(order.Arrival, kMoveTime, kMoveTime, now);
    if (trip.phase == Trip::Leaving) return {Departure(order), trip};
    // A truck without rewards stays out of sight until the next order.
    const bool away = trip.phase == Trip::Away || (ProjectUtils::IsStarted(order.Arrival) && order.Rewards.empty());
    return away ? Drive{Departure(order), {Trip::Away}} : Drive{home, trip};
}

void LighthouseBehaviour::ShowTruck(bool anew) {
    Drive drive = WhereIsIt();
    if (!anew && _shown && _shown->movement == drive.movement && _shown->trip.phase == drive.trip.phase) return;
    const bool moves = _shown && (drive.trip.phase == Trip::Leaving || drive.trip.phase == Trip::Returning);
    if (drive.trip.phase == Trip::Leaving || drive.trip.phase == Trip::Returning)
        // The trip's time counts whole seconds. A truck that sets out now must not begin in the middle of its way.
        View().SetSkeletonPlayAnimation(drive.movement, false, {}, moves && drive.trip.done < kLate ? 0 : drive.trip.done);
    else
        View().EndSkeletonPlayAnimation(drive.movement, false);
    if (Object* touched = View().Content().Find("truck"))
        touched->SetActive(drive.trip.phase == Trip::Home || drive.trip.phase == Trip::Returning);
    if (moves) UIUtils::PlayOneShot("car");
    if (moves && drive.trip.phase == Trip::Returning) {
        _nextTruck = true;
        EventManager::TriggerEvent(E_LighthouseNextTruck{});
    }
    _shown = std::move(drive);
}

void LighthouseBehaviour::DriveUp() {
    _arrival = {Now(), kMoveTime};
    ShowTruck(true);
}

void LighthouseBehaviour::Repaired(const E_BuildingRepair& event) {
    if (event.NewBuilding.Get() == &Building) DriveUp();
}

void LighthouseBehaviour::Start() {
    _sign.emplace(Building, "icons/trailer", Alive(this, [this] { Activate(); }));
    ShowTruck();
}

void LighthouseBehaviour::OneSecondUpdate() {
    ShowTruck();
    if (Session::OnFriendFarm() || !IsOpen()) return;
    ShowSigns();
    StartOrCompleteWhenDue();
}

// Sends the truck off when the time is up or all boxes are filled, and asks for the next order when it has come back empty.
void LighthouseBehaviour::StartOrCompleteWhenDue() {
    const Lighthouse& order = Mine();
    const Phase phase = PhaseOf(order, Now());
    if (IsTimeUp(order, Now())) EventManager::TriggerEvent(E_LighthouseExpire{});
    if (IsTimeUp(order, Now()) || (phase == Phase::Filling && order.Filled == std::ssize(order.Boxes)))
        return void(LighthouseStart());
    if (phase != Phase::Back) return;
    if (order.Rewards.empty()) return Complete();
    auto* data = DataStoreManager::Instance().Data();
    if (!data || !std::exchange(data->CanSendEventLighthouseCompletedArrived, false)) return;
    AnalyticsManager::Events_TradeOrders(OrderStatus::completed_arrived, order);
    DataStoreManager::Instance().DataSave(false);
}

void LighthouseBehaviour::ShowSigns() {
    const bool reward = IsReward(), fits = CanFill(MyFarm());
    const Phase phase = PhaseOf(Mine(), Now());
    _sign->SetIcon(reward ? "icons/gift" : fits ? "icons/trailer_full" : "icons/trailer");
    _sign->Show(reward || phase == Phase::Filling, false);
    GameUI::ShowUiIndicator(_arrow, Building, (reward || fits) && GameUI::CanShowUiIndicator(Building, kArrowUntil));
}

// ---- taps --------------------------------------------------------------------------------------------------

void LighthouseBehaviour::Activate() {
    Windows::CloseAll();
    Deselect();
    const Phase phase = PhaseOf(Mine(), Now());
    if (phase == Phase::None || !IsOpen()) return ShowText(LocalizeManager::Get("content.disable"));
    if (!RegionGate{.Region = View().RegionId, .Level = Buildings::NeededLevel(*StaticData())}.Passes(View())) return;
    if (phase == Phase::InTheWay && WhereIsIt().trip.phase == Trip::Away) return OpenLighthouseProcess(Building);
    if (!IsDialogShowOnActivate()) {
        if (WhereIsIt().trip.phase == Trip::Returning) ShowText(LocalizeManager::Get("lighthouse.comes"));
        return;
    }
    auto* data = DataStoreManager::Instance().Data();
    if (!IsReward() && data && std::exchange(data->IsFirstLighthouseOrderShow, false)) {
        AnalyticsManager::Events_TradeOrders(OrderStatus::opened, Mine());
        DataStoreManager::Instance().DataSave(true);
    }
    DialogSystem::Open("DialogLighthouse");
}

void LighthouseBehaviour::Click(const Net::Static::ProductData*) {
    CenterCamOnMe();
    Activate();
}

// ---- requests to the server --------------------------------------------------------------------------------

void LighthouseBehaviour::FillBox(std::int64_t order, Callback<> done) {
    if (Requests::LighthouseFill{order}.May(MyFarm())) return;
    const auto filled = Alive(this, [this, done] {
        const Lighthouse& truck = Mine();
        const bool all = truck.Filled == std::ssize(truck.Boxes);
        if (!all && truck.Filled % kBoxesInCarriage == 0) DriveUp();
        done();
        if (all) LighthouseStart();
    });
    BoxFilling::Fill<Requests::LighthouseFill>(Building, order, TicketUtils::TicketLighthouse, filled);
}

bool LighthouseBehaviour::LighthouseStart() {
    const auto leaves = [self = Ref(*this)](const Outcome* outcome) {
        if (!outcome) return;
        DataStoreManager::Remember([](auto& data) { data.CanSendEventLighthouseCompletedArrived = true; });
        if (self) self->_arrival = {}, self->ShowTruck();
        EventManager::TriggerEvent(E_LighthouseStart{});
    };
    return bool(Act(Requests::LighthouseStart{}, {.From = View().Host().WorldPosition()}, leaves));
}

void LighthouseBehaviour::Axelerate() {
    const Requests::LighthouseAxelerate request{.Delta = ProjectUtils::GetTimeLeft(Mine().Arrival, Now())};
    const auto home = [self = Ref(*this)](const Outcome* outcome) {
        if (outcome && self && self->IsReward()) self->DriveUp();
    };
    Act(request, {.From = SlotUtils::GetCenter(Building)}, home);
}

void LighthouseBehaviour::Complete(std::optional<Vec2> window) {
    const auto unloaded = [self = Ref(*this), rewarded = !Mine().Rewards.empty()](const Outcome* outcome) {
        if (!outcome) return;
        DataStoreManager::Remember([](auto& data) { data.IsFirstLighthouseOrderShow = true; }, true);
        if (self) rewarded ? self->ShowTruck() : self->DriveUp();
        EventManager::TriggerEvent(E_LighthouseBoxesUpdate{});
    };
    const Vec3 from = window ? Vec3(*window) : View().Host().WorldPosition();
    Act(Requests::LighthouseComplete{}, {.From = from, .IsUI = window.has_value(), .CanDropLuckyCoin = true}, unloaded);
}
