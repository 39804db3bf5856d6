#include "game/orders/BoatRentalBehaviour.h"

#include <cmath>
#include <utility>

#include "game/core/DataStoreManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Stage.h"
#include "game/core/TutorialBase.h"
#include "game/core/Vibration.h"
#include "game/map/Act.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/RegionGate.h"
#include "game/map/Windows.h"
#include "game/orders/BoatTrip.h"
#include "game/ui/DialogSystem.h"
#include "records/Player.h"
#include "records/requests/Sea.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/Deliveries.h"
#include "rules/Timers.h"

namespace Rental = BoatRentalUtils;

BoatRentalBehaviour* BoatRentalBehaviour::Here() {
    return BuildingUtils::GetBehaviourByBuildingType<BoatRentalBehaviour>("delivery");
}

void BoatRentalBehaviour::Start() {
    _available = Rental::MayUse(FarmOnScreen());
    _sign.emplace(Building, "icons/box", Alive(this, [this] { Activate(); }));
    SetupState(true);
}

// ---- the boat ----------------------------------------------------------------------------------------------

BoatRentalBehaviour::State BoatRentalBehaviour::WhereIsIt() const {
    if (!_available) return {{Trip::Away}, false};
    const Farm farm = FarmOnScreen();
    const bool cargo = Rental::GetCargo(farm) != nullptr;
    const float leaves = View().GetSkeletonAnimationDuration("start"), returns = View().GetSkeletonAnimationDuration("arrival");
    if (ProjectUtils::IsInProgress(_firstArrival, farm.now))
        return {TripAt(_firstArrival, 0, double(_firstArrival.Duration), double(farm.now)), false};
    const Net::AuthResponse::Timer trip{ProjectUtils::GetPlayerCustomLong(farm.player, Custom::DeliveryTimer),
                                        std::int64_t(leaves + returns + 1)};
    const Trip at = cargo ? TripAt(trip, leaves, returns, double(farm.now)) : Trip{};
    return {at, cargo && (at.phase == Trip::Returning || at.phase == Trip::Home)};
}

void BoatRentalBehaviour::SetupState(bool anew) {
    if (!_sign) return;
    const State state = WhereIsIt();
    const Farm farm = MyFarm();
    const bool home = _available && state.trip.phase == Trip::Home;
    const bool mayLeave =
        ProjectUtils::IsExpired(Rental::GetPause(farm), farm.now) && ProjectUtils::IsInProgress(Rental::GetHire(farm), farm.now);
    const bool invites = _firstArrival.StartTime && !ProjectUtils::GetPlayerCustomBool(farm.player, Custom::FreeDelivery);
    _sign->Show(home && (state.loaded || mayLeave || invites), false);
    if (!anew && _shown == state) return;
    const auto before = std::exchange(_shown, state);
    View().SetSkeletonSkin(state.loaded ? "box_closed" : "empty");
    ShowTrip(View(), state.trip, before && !anew ? std::optional(before->trip.phase) : std::nullopt);
}

void BoatRentalBehaviour::Activate() {
    Windows::CloseAll();
    Deselect();
    const Farm farm = MyFarm();
    if (!RegionGate{.Region = View().RegionId, .Level = Buildings::NeededLevel(*StaticData())}.Passes(View())) return;
    if (!_available || WhereIsIt().trip.phase != Trip::Home) return;
    if (!ProjectUtils::GetPlayerCustomBool(farm.player, Custom::FreeDelivery)) return DialogSystem::Open("DialogBoatRentalBegin");
    if (Rental::GetCargo(farm))
        DialogSystem::Open("DialogBoatRentalGetCount");
    else if (Rental::HasTicket(farm) || ProjectUtils::IsInProgress(Rental::GetHire(farm), farm.now))
        DialogSystem::Open("DialogBoatRentalProduct");
    else
        DialogSystem::Open("DialogBoatRental");
}

// ---- the offer of a free hire ------------------------------------------------------------------------------

void BoatRentalBehaviour::Invite() {
    DialogSystem::ToQueue("DialogBoatRentalBegin", [](Dialog& dialog) {
        if (!ProjectUtils::GetPlayerCustomBool(Custom::FreeDelivery)) dialog.Open();  // the player may have used it already
    });
}

void BoatRentalBehaviour::ShowOnStart() {
    constexpr float kDelay = 2;  // seconds
    if (BoatRentalBehaviour* boat = Here())
        boat->View().Invoke("ShowFreeTry", kDelay, [boat = Ref(*boat)] {
            const Ref<TutorialBase> tutorial = Global::Instance()->Tutorial;
            const auto* data = DataStoreManager::Instance().Data();
            if (!boat || !boat->_available || ProjectUtils::GetPlayerCustomBool(Custom::FreeDelivery)) return;
            if (!data || data->BoatRentalShowFreeTryLastPlayerLevel >= MyFarm().player.Level) return;
            if (Session::OnFriendFarm() || Global::Instance()->BoatRentalBeginDialogIsShown) return;
            if (!tutorial || !tutorial->IsBlockShowFreeTry()) boat->Invite();
        });
}

void BoatRentalBehaviour::ShowDialogBoatRentalBegin() {
    if (!_available) {
        _available = true;
        _firstArrival = {GameClock::Now(), std::int64_t(std::ceil(View().GetSkeletonAnimationDuration("arrival")))};
        Stage::Hold(float(_firstArrival.Duration));  // the offer comes when the boat has arrived
        SetupState(true);
    }
    ShowOnStart();
}

// ---- requests of the windows -------------------------------------------------------------------------------

namespace {

// Closes the boat's window, even if the player has left it and opened it again since the request: what it asks for is done now.
// Returns false if none is open, because the player is doing something else.
bool CloseWindow() {
    for (const char* name :
         {"DialogBoatRentalBegin", "DialogBoatRental", "DialogBoatRentalProduct", "DialogBoatRentalGetCount"}) {
        Dialog* window = DialogSystem::Has(name) ? DialogSystem::Get(name) : nullptr;
        if (!window || (!window->IsOpen() && !window->IsOpenProcessing())) continue;
        window->Close();
        return true;
    }
    return false;
}

// `done` gets true if the boat's next window may open.
template <class Request>
void Ask(const BuildingBehaviour& boat, const Request& request, Callback<bool> done = {}) {
    const Vec3 from = boat.View().Host().WorldPosition() + boat.View().CenterObject;
    Act(request, {.From = from, .Sent = [] { Vibration::VibrateShort(); }}, [done](const Outcome* outcome) {
        if (outcome) done(CloseWindow() && Windows::MayOpenLate());
    });
}

}  // namespace

void BoatRentalBehaviour::BeginFree() {
    Ask(*this, Requests::BoatRentalFreeDelivery{}, Alive(this, [this](bool goesOn) {
        if (!goesOn) return;
        Activate();
        CenterCamOnMe();
    }));
}
void BoatRentalBehaviour::HireDelivery(int offer) {
    Ask(*this, Requests::BoatRentalHireDelivery{offer, offer == Rental::kTicketOffer}, Alive(this, [this](bool goesOn) {
        if (goesOn) Activate();
    }));
}
void BoatRentalBehaviour::StartDelivery(const std::string& product) {
    Ask(*this, Requests::BoatRentalStartDelivery{product}, Alive(this, [this] {
        SetupState(false);  // the boat leaves at once, not at the next full second
        SeeOff(View().GetSkeletonAnimationDuration("start"));
    }));
}
void BoatRentalBehaviour::RewardDelivery(int choice) { Ask(*this, Requests::BoatRentalRewardDelivery{std::to_string(choice)}); }
