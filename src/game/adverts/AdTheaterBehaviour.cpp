#include "game/adverts/AdTheaterBehaviour.h"

#include <algorithm>

#include "game/adverts/AdvertisingManager.h"
#include "game/core/EventManager.h"
#include "game/core/FlyingGoods.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/AppEvents.h"
#include "game/map/Act.h"
#include "game/map/Building.h"
#include "game/map/BuildingView.h"
#include "game/map/GameUI.h"
#include "game/map/RegionGate.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/Errors.h"
#include "records/Progress.h"
#include "records/requests/Player.h"
#include "rules/AdvertLimits.h"
#include "rules/Orders.h"
#include "rules/Rewards.h"

class TheaterView final : public ViewAddon {
 public:
    Ref<Object> Theater, AxelerateAnchor, RewardPoint;
    void Read(const AddonParts& parts) override {
        Theater = parts.Find("Theater"), AxelerateAnchor = parts.Find("AxelerateAnchor"), RewardPoint = parts.Find("RewardPoint");
    }
};

template Component& AddNamed<TheaterView>(Object&);

using namespace ProjectUtils;

namespace {

constexpr std::int64_t kWalk = 5;   // seconds to leave, and to come back
constexpr std::int64_t kBoat = 10;  // seconds that a boat takes to land; the performer must not cross its way
// In seconds. When only this time is left until the return, the return can still be put off; this is checked once a second.
constexpr std::int64_t kSoon = kWalk + 2;

constexpr const char* kPerformers[] = {"star", "lucas", "irma", "nicolas", "gustav", "maggy", "tom"};  // by show

std::int64_t Now() { return GameClock::Now(); }
std::int64_t Pause() { return AdvertLimits::Pause(MyFarm(), Advert::Theater); }

// The time from which no boat is landing.
std::int64_t FreeFrom(std::int64_t now) {
    const auto order = OrderUtils::OnBoat(MyFarm().player);
    const bool lands = order && IsInProgress(order->Recreate, now) && Remaining(order->Recreate, now) <= kBoat;
    return lands ? now + Remaining(order->Recreate, now) : now;
}

}  // namespace

std::size_t AdTheaterBehaviour::Show() {
    return std::size_t(GetPlayerCustomLong(MyFarm().player, Custom::TheaterGiftSlot)) % std::size(kPerformers);
}
const char* AdTheaterBehaviour::Performer() { return kPerformers[Show()]; }

bool AdTheaterBehaviour::MayPlay() const {
    const Farm farm = MyFarm();
    return Rewards::HasTheater(farm) &&
           GetPlayerCustomLong(farm.player, Custom::AdvTheaterCounter) < Rewards::AdvTheaterCount(farm) &&
           farm.now >= GetPlayerCustomLong(farm.player, Custom::AdvTheaterTimer);
}
bool AdTheaterBehaviour::IsAvailable() const {
    const auto* adverts = AdvertisingManager::Instance();
    return adverts && MayPlay() && !AdvertLimits::MayWatch(MyFarm(), Advert::Theater) && adverts->IsRewardedReady();
}

// ---- the star -------------------------------------------------------------------------------------------

void AdTheaterBehaviour::Start() {
    _outing = {GetPlayerCustomLong(MyFarm().player, Custom::AdvTheaterTimer) - Pause(), Pause()};
    if (!IsInProgress(_outing, Now())) _outing = {Now() - kWalk, kWalk + kSoon};  // the performer arrives when the farm opens
    EventManager::AddListener<E_StartNewDayOnline, &AdTheaterBehaviour::OnNewDay>(this);
}

// Today's performer comes, after yesterday's has left the stage. There is no pause any more, as the limits begin anew.
void AdTheaterBehaviour::OnNewDay() {
    const std::int64_t left = _phase == Trip::Home ? 0 : kWalk;
    _outing = {Now() - left, kWalk + kSoon};
}

Trip AdTheaterBehaviour::WhereIsTheStar() const {
    if (Session::OnFriendFarm()) return {Trip::Away};
    const double now = GameClock::ExactNow();
    return now < double(_outing.StartTime) ? Trip{} : TripAt(_outing, kWalk, kWalk, now);
}

void AdTheaterBehaviour::Update() {
    const Trip trip = WhereIsTheStar();
    if (_phase != trip.phase) Enter(trip);
}

void AdTheaterBehaviour::Enter(const Trip& trip) {
    BuildingView& view = View();
    if (!_phase || trip.phase != Trip::Leaving) view.SetSkeletonSkin(Performer());  // at midnight, yesterday's performer leaves
    _phase = trip.phase;
    switch (trip.phase) {
        case Trip::Home: view.SetSkeletonPlayAnimation("idle", true); break;
        case Trip::Leaving: view.SetSkeletonPlayAnimation("start", false, {}, trip.done); break;
        case Trip::Away: view.EndSkeletonPlayAnimation("start", false); break;
        case Trip::Returning: view.SetSkeletonPlayAnimation("arrive", false, {}, trip.done); break;
    }
}

void AdTheaterBehaviour::OneSecondUpdate() {
    if (Session::OnFriendFarm()) return;
    const std::int64_t now = Now();
    // Puts the return off while no advert is available or a boat is landing.
    if (_phase == Trip::Away && Remaining(_outing, now) <= kSoon) {
        const std::int64_t back = IsAvailable() ? FreeFrom(now) + kWalk : now + kSoon;
        _outing.Duration = std::max(_outing.Duration, back - _outing.StartTime);
    }
    GameUI::ShowUiIndicator(_arrow, Building, _phase == Trip::Home && MayPlay());
}

// ---- the advert -----------------------------------------------------------------------------------------

void AdTheaterBehaviour::Activate() {
    if (IsAsked("theater")) return;
    Windows::CloseAll();
    Deselect();
    const Farm farm = MyFarm();
    if (!RegionGate{View().RegionId, GetConstInt(farm, "advTheaterMinLevel")}.Passes(View())) return;
    if (_phase == Trip::Home) {
        Select();
        return OpenAdTheater();
    }
    const std::int64_t next = GetPlayerCustomLong(farm.player, Custom::AdvTheaterTimer) - farm.now;
    const Refusal refusal = AdvertLimits::MayWatch(farm, Advert::Theater);
    if (refusal.Code == ErrorConsts::Adv::DAILY_ADV_ACCELERATIONS_EXCEEDED)
        ShowText(LocalizeManager::Get("theater.tomorrow"));
    else if (next > 0)
        ShowText(LocalizeManager::Get("theater.next", {{"time", ParseTimeGood(next, true)}}));
    else if (refusal)
        ShowText(LocalizeManager::Get("content.disable"));
}

void AdTheaterBehaviour::ShowAdv(float delay, Callback<bool> starts) {
    auto* adverts = AdvertisingManager::Instance();
    if (!adverts || !MayPlay() || !adverts->IsRewardedReady()) {
        AdvertisingManager::TellNotReady();
        return starts(false);
    }
    const auto started = std::make_shared<bool>(false);
    adverts->ShowRewarded(
        [kind = StaticData(), started, starts] {
            *started = true;
            AnalyticsManager::Advertising(ActionGroup::ad___theater, ActionName::simple, kind);
            starts(true);
        },
        Alive(this,
              [this, started, starts](Adverts::End end) {
                  if (!*started) return starts(false);
                  if (end != Adverts::End::Failed) Complete(end == Adverts::End::Watched);
              }),
        delay);
}

// An advert that the player has closed early counts towards the limit, too.
void AdTheaterBehaviour::Complete(bool earned) {
    const Vec3 from = View().Host().WorldPosition() + View().CenterObject;
    const auto ended = [theater = Ref(*this), from](const Outcome* outcome) {
        if (!outcome) return;
        const Consums& reward = outcome->Gained;
        if (theater) theater->_outing = {FreeFrom(Now()), Pause()};
        if (reward.empty()) return theater ? theater->ShowText(LocalizeManager::Get("theater.left")) : void();
        // Without adverts the reply comes while the window is still open. If it comes late, the player may be busy or visiting.
        const bool opens = theater && (DialogSystem::IsOpen("DialogAdTheater") || Windows::MayOpenLate());
        opens ? OpenAdTheater(reward.front()) : void(AnimateReward(reward, from));
    };
    Act(Requests::PlayerAdvTheaterReward{.IsCancelled = !earned}, {.From = from, .Shown = true}, ended);
}
