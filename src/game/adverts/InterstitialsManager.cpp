#include "game/adverts/InterstitialsManager.h"

#include "base/Lookup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/adverts/AdvertisingManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Stage.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/ShopEvents.h"
#include "game/core/events/TutorialEvents.h"
#include "game/core/events/WindowEvents.h"
#include "game/map/GameUI.h"
#include "game/services/AnalyticsManager.h"
#include "records/Player.h"
#include "rules/Timers.h"

using namespace ProjectUtils;

namespace {

constexpr const char* kAfterStep = "market_buy";  // the tutorial's step after which interstitials begin
constexpr std::int64_t kCountdown = 5;

std::int64_t Now() { return GameClock::NowAtHome(); }
bool IsPaying() { return MyFarm().player.Paying; }

}  // namespace

void InterstitialsManager::Init() {
    _countdown = {};
    _on = !IsPaying() && GetConstDouble("IsInterstitial") > 0;
    if (!_on) return;
    EventManager::AddListener<&InterstitialsManager::OnDialogClose>(this);
    EventManager::AddListener<&InterstitialsManager::OnConsum>(this);
    EventManager::AddListener<&InterstitialsManager::OnGuideStep>(this);
    EventManager::AddListener<E_IAPPurchaseBlock, &InterstitialsManager::Reset>(this);  // no advert interrupts a payment
    if (!std::exchange(_added, true)) _tick.Add<&InterstitialsManager::Tick>(this);
    _tick.Start();
    if (!Contains(MyFarm().player.Oneoff, kAfterStep))
        _pause = {};
    else if (IsStarted(_pause))
        Reset();
    else
        Pause("advInterstitialIntervalTrigger", 120);
}

void InterstitialsManager::Pause(std::string_view constant, std::int64_t otherwise) {
    const std::int64_t seconds = GetConstLong(constant);
    _pause = {Now(), seconds > 0 ? seconds : otherwise};
}

void InterstitialsManager::Reset() {
    if (_on && IsStarted(_pause)) _pause.StartTime = Now();
}

void InterstitialsManager::OnGuideStep(const E_TutorMapStep_Complete& event) {
    if (event.Step == kAfterStep && !IsPaying()) Pause("advInterstitialIntervalStart", 60);
}

// ---- what starts it -----------------------------------------------------------------------------------

void InterstitialsManager::OnDialogClose(const E_DialogClose& event) {
    if (event.DialogType != "DialogAdTheater" && !event.DialogType.starts_with("DialogSeasonInfo"))
        Trigger(TriggerType::DialogClose);
}

void InterstitialsManager::OnConsum(const E_ChangeMainConsum& event) {
    if (event.DeltaAmount != 0) Trigger(event.DeltaAmount > 0 ? TriggerType::ConsumeAdd : TriggerType::ConsumeRemove);
}

void InterstitialsManager::Trigger(TriggerType type) {
    if (!_on || IsStarted(_countdown) || !IsExpired(_pause, Now()) || IsPaying() || !GameUI::Here()) return;
    if (!AdvertisingManager::Instance()->IsInterstitialReady()) return;
    _trigger = type;
    _countdown = {Now(), kCountdown};
    Redraw();
}

// ---- the countdown ------------------------------------------------------------------------------------

void InterstitialsManager::Tick() {
    if (!IsStarted(_countdown)) return;
    if (IsInProgress(_pause, Now()) || IsPaying()) _countdown = {};  // the player has watched a chosen advert meanwhile
    Redraw();
    if (IsExpired(_countdown, Now()) && Stage::IsFree() && AdvertisingManager::Instance()->IsInterstitialReady()) Show();
}

void InterstitialsManager::Show() {
    const auto ended = [this](bool shown) {
        constexpr ActionName kNames[] = {ActionName::close_window, ActionName::download_res, ActionName::add_res};
        if (shown) AnalyticsManager::Advertising(ActionGroup::trigger, kNames[int(_trigger)]);
        Pause("advInterstitialIntervalTrigger", 120);
    };
    _countdown = {};
    Pause("advInterstitialIntervalTrigger", 120);
    if (!AdvertisingManager::Instance()->ShowInterstitialIfReady(ended)) ended(false);
}

std::string InterstitialsManager::Describe() const {
    const auto state = [now = Now()](const Net::AuthResponse::Timer& timer) -> std::string {
        if (!IsStarted(timer)) return "NOT STARTED";
        return IsExpired(timer, now) ? "EXPIRED" : ParseTimeGoodV2(Remaining(timer, now) * 1000);
    };
    return "Pause: [" + state(_pause) + "], countdown: [" + state(_countdown) + "]";
}

void InterstitialsManager::Redraw() const {
    GameUI* screen = GameUI::Here();
    if (!screen) return;
    Object& sign = screen->Host().Need("AdvInterstitialTimer");
    const std::int64_t now = Now();
    sign.SetActive(IsInProgress(_countdown, now));
    sign.Need<Label>("AdvInterstitialTimerText").SetText(std::to_string(Remaining(_countdown, now)));
    sign.Need<Image>("AdvInterstitialTimerSliderImage").Fill.amount = Progress(_countdown, now);
}
