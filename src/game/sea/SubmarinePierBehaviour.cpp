#include "game/sea/SubmarinePierBehaviour.h"

#include "engine/Input.h"
#include "engine/Time.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Stage.h"
#include "game/core/Vibration.h"
#include "game/core/events/SeaEvents.h"
#include "game/map/Act.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/GoToRules.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "game/map/Windows.h"
#include "game/production/SlotUtils.h"
#include "game/sea/BoxFilling.h"
#include "game/sea/SubmarinePierBoxesBoard.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/UIUtils.h"
#include "records/Player.h"
#include "records/requests/Sea.h"
#include "records/static/Farm.h"
#include "rules/Tickets.h"

namespace {

using ExpeditionUtils::Expedition;

constexpr int kArrowUntil = 21;  // up to this level an arrow points to the building
constexpr float kDive = 4;       // seconds

const Expedition& Mine() { return *MyFarm().player.Expedition; }

ExpeditionState StateOf(ExpeditionUtils::Phase phase) {
    using enum ExpeditionUtils::Phase;
    switch (phase) {
        case InSearching: return ExpeditionState::Searching;
        case InWaiting: return ExpeditionState::Waiting;
        case InComeback: return ExpeditionState::Comeback;
        default: return ExpeditionState::Home;  // also on a neighbour's farm, where it never dives
    }
}

// Moves the view to the first find on the shore, as the submarine may hide it.
void LeadAshore() {
    if (const auto* find = ExpeditionUtils::FirstAshore(MyFarm())) ProjectUtils::Focus(BuildingUtils::GetBuildingById(find->Id));
}

}  // namespace

SubmarinePierBehaviour* SubmarinePierBehaviour::Here() {
    return BuildingUtils::GetBehaviourByBuildingType<SubmarinePierBehaviour>("submarine_pier");
}

SubmarinePierBehaviour::Phase SubmarinePierBehaviour::CurrentPhase() const {
    const Farm farm = FarmOnScreen();
    return ExpeditionUtils::PhaseOf(*farm.player.Expedition, farm.now);
}
bool SubmarinePierBehaviour::CanFill() const { return ExpeditionUtils::CanFill(FarmOnScreen()); }
bool SubmarinePierBehaviour::IsDialogShowOnActivate() const {
    return CurrentPhase() != Phase::None && CurrentPhase() != Phase::InHome;
}

void SubmarinePierBehaviour::Start() {
    _sign.emplace(Building, "icons/box", Alive(this, [this] { Activate(); }));
    View().Host().Add<SubmarinePierBoxesBoard>();
    MainCameraController::IsUnderWater = [] { return DialogSystem::IsOpen("DialogSubmarinePierExpedition"); };
    SetupState(true);
    ShowRafts();
}

void SubmarinePierBehaviour::OneSecondUpdate() {
    if (!_leaves) SetupState(false);
    if (_sign) _sign->Show(CurrentPhase() == Phase::InHome && Time::Now() >= _surfaced && !Session::OnFriendFarm(), false);
    ShowRafts();
    ShowArrow();
}

// Shows the rafts for the submarine's finds from its departure until all finds have been collected.
void SubmarinePierBehaviour::ShowRafts() {
    const Phase phase = CurrentPhase();
    const bool needed = (phase != Phase::StayHome && phase != Phase::None) || !ExpeditionUtils::IsShoreFree(FarmOnScreen());
    for (const char* raft : {"raft_near", "raft_far"}) View().Host().Need(raft).SetActive(needed);
}

void SubmarinePierBehaviour::Activate() {
    const Phase phase = CurrentPhase();
    if (phase == Phase::None) return;
    Windows::CloseAll();
    Deselect();
    if (phase != Phase::InHome)
        return DialogSystem::Open(phase == Phase::StayHome ? "DialogSubmarinePier" : "DialogSubmarinePierExpedition");
    if (ExpeditionUtils::IsShoreFree(MyFarm())) return CompleteExpedition();
    LeadAshore();
    GoToRules::TellBelow("exped.noPlace");
}

void SubmarinePierBehaviour::Click(const Net::Static::ProductData*) {
    CenterCamOnMe();
    Activate();
}

// ---- appearance --------------------------------------------------------------------------------------------

void SubmarinePierBehaviour::SetupState(bool first) {
    const ExpeditionState state = StateOf(CurrentPhase());
    if (state == _state) return;
    const bool dives = state == ExpeditionState::Searching, home = state == ExpeditionState::Home;
    _state = state;
    BuildingView& view = View();
    const auto rest = [view = Ref(view)] {
        if (view) view->SetSkeletonPlayAnimation("idle", true);
    };
    if (first)
        home ? rest() : view.EndSkeletonPlayAnimation("dipping", false);
    else if (dives)
        view.SetSkeletonPlayAnimation("dipping", false);
    else if (home)
        view.SetSkeletonPlayAnimation("dippingBack", false, rest), _surfaced = Time::Now() + kDive;
    if (!Session::OnFriendFarm()) AnalyticsManager::SubmarineDrifts(state == ExpeditionState::Waiting);
    if (first) return;
    if (dives || home) UIUtils::PlayOneShot("submarine");
    EventManager::TriggerEvent(E_ExpeditionChangeState{state});
}

void SubmarinePierBehaviour::ShowArrow() {
    const Phase phase = CurrentPhase();
    const bool waits = phase == Phase::InHome || phase == Phase::InWaiting;
    GameUI::ShowUiIndicator(_arrow, Building, waits || (CanFill() && GameUI::CanShowUiIndicator(Building, kArrowUntil)));
}

// ---- requests to the server --------------------------------------------------------------------------------

void SubmarinePierBehaviour::FillBox(std::int64_t order, Callback<> done) {
    const auto* box = ExpeditionUtils::FindBox(Mine(), order);
    if (!box || box->Filled) return;
    BoxFilling::Fill<Requests::ExpeditionFill>(Building, order, TicketUtils::TicketSubmarine, [done] {
        EventManager::TriggerEvent(E_BoxesUpdate{});
        done();
    });
}

// Lets the submarine dive once the camera stands still, so that the player sees it.
Routine SubmarinePierBehaviour::Leave() {
    constexpr float kLook = 0.6f;
    co_await Until([] { return !Game::Here() || !Game::Here()->CamController || !Game::Here()->CamController->IsFlying(); });
    co_await Seconds(kLook);
    Stage::Hold(kDive);
    SetupState(false);
}

bool SubmarinePierBehaviour::StartExpedition() {
    const auto started = [self = Ref(*this)](const Outcome* outcome) {
        if (!outcome) return;
        if (self) self->SeeOff(kDive), self->_leaves = StartRoutine(self->View(), self->Leave());
        EventManager::TriggerEvent(E_BoxesUpdate{});
        EventManager::TriggerEvent(E_SubmarinePier_UpdateState{});
        EventManager::TriggerEvent(E_SubmarinePierStart{});
    };
    if (!Act(Requests::ExpeditionStart{}, {.From = SlotUtils::GetCenter(Building)}, started)) return false;
    Vibration::VibrateShort();
    return true;
}

void SubmarinePierBehaviour::ComebackExpedition(Callback<> done) {
    Act(Requests::ExpeditionComeback{}, {}, [self = Ref(*this), done](const Outcome* outcome) {
        if (!outcome) return;
        if (self) self->SetupState(false);
        EventManager::TriggerEvent(E_NotesUpdate{});
        done();
    });
}

bool SubmarinePierBehaviour::Axelerate(bool adv, Callback<bool> ended) {
    const auto told = [ended](const Outcome* outcome) {
        // The submarine arrives earlier now.
        if (outcome) EventManager::TriggerEvent(E_ExpeditionChangeState{ExpeditionState::Comeback});
        ended(outcome != nullptr);
    };
    return bool(Act(Requests::ExpeditionAxelerate{adv}, {.From = SlotUtils::GetCenter(Building)}, told));
}

// Tells the player about finds on the shore once no window is open and nothing else is being shown. Moves the view there only
// if the player hasn't touched anything meanwhile.
Routine SubmarinePierBehaviour::TellOfFinds() {
    constexpr float kLook = 3;
    const double since = Time::UnscaledNow();
    do co_await Seconds(0.1f);
    while (!Stage::IsFree() || Windows::IsDialogOpen());
    if (ExpeditionUtils::IsShoreFree(MyFarm())) co_return;
    Stage::Hold(kLook);
    if (Input::IdleSeconds() >= Time::UnscaledNow() - since) LeadAshore();
    GoToRules::TellBelow("exped.ashore");
}

void SubmarinePierBehaviour::CompleteExpedition() {
    const auto landed = [self = Ref(*this)](const Outcome* outcome) {
        if (!outcome) return;
        if (const Ref<Game> game = Game::Here(); game && game->Map) game->Map->RebuildAvailability();
        if (self) self->OneSecondUpdate();
        if (self && !outcome->Built.empty()) StartRoutine(self->View(), self->TellOfFinds());
        EventManager::TriggerEvent(E_BoxesUpdate{});
        EventManager::TriggerEvent(E_SubmarinePier_UpdateState{});
    };
    if (!Act(Requests::ExpeditionComplete{}, {.From = SlotUtils::GetCenter(Building), .CanDropLuckyCoin = true}, landed)) return;
    EventSystem::AwaitPause();  // the next tap on the submarine would open the window
    Vibration::VibrateShort();
}
