#include "game/map/Game.h"

#include "base/Lookup.h"
#include "base/MathUtils.h"
#include "engine/Device.h"
#include "engine/Moments.h"
#include "engine/World.h"
#include "game/adverts/InterstitialsManager.h"
#include "game/core/DataStoreManager.h"
#include "game/core/DebugX.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Stage.h"
#include "game/core/TutorialBase.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/farm/Strollers.h"
#include "game/friends/FriendUtils.h"
#include "game/map/BuildingMover.h"
#include "game/map/BuildingUtils.h"
#include "game/map/GameUI.h"
#include "game/map/MapGrid.h"
#include "game/map/MovedElement.h"
#include "game/map/TouchInput.h"
#include "game/net/Heartbeat.h"
#include "game/net/Operation.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "records/Player.h"
#include "records/Social.h"
#include "records/requests/Player.h"
#include "records/requests/Social.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/LevelUp.h"

namespace {

constexpr const char* kAnalytics = "Error in send analytics events";

// Behind these a building may wait on the finger.
bool KeepsTheMode(std::string_view dialog) {
    static constexpr std::string_view kNames[] = {"DialogBuyItem",       "DialogWarning",      "DialogConfirm",
                                                  "DialogStorageIsFull", "DialogNetworkError", "DialogNewAchieves"};
    return Contains(kNames, dialog);
}

}  // namespace

Game::Game() : _touch(std::make_unique<TouchInput>(*this)) {}
Game::~Game() = default;

Game* Game::Here() { return Global::Instance()->Game.Get(); }

void Game::Awake() {
    Global::Instance()->Game = this;
    DialogSystem::IsFarmAtRest = [game = Ref(this)] {
        return game && game->GameMode == GameMode::Normal && !game->_newLevelDialogIsRunning;
    };
    IsRepairedBoatPier = BuildingUtils::GetBuildingCountOnMap("pier") > 0;
    _eventTimer.Add<&Game::OnEventTick>(this);
    _oneMinuteTimer.Add<&Game::OnOneMinuteTimerTick>(this);
}

void Game::Start() {
    // Something was refused on the way here, where no window could tell.
    if (Session::NeedsReset()) return Operations::Restart();
    _eventTimer.Start();
    _oneMinuteTimer.Start();
    ReportStart();
    EventManager::AddListener<&Game::OnChangeLevel>(this);
    EventManager::AddListener<&Game::OnChangeTotalConsum>(this);
    EventManager::AddListener<&Game::OnGridGenerated>(this);
    EventManager::AddListener<E_ChangeTotalXP, &Game::OnChangeTotalXP>(this);
    EventManager::AddListener<&Game::OnNeedChangeLevel>(this);
    if (DialogSystem* dialogs = DialogSystem::Here())
        dialogs->OnDialogOpen.Listen(*this, [this](Dialog& dialog) {
            if (dialog.Name() == "DialogNetworkError" && GameMode == GameMode::UseTool) ResetToolMode();
            if (KeepsTheMode(dialog.Name())) return;
            PanelSystem::CloseAll(true);
            SetGMNormal();
        });
    Global::Instance()->NonProducedProducts = Buildings::NonProduced(FarmOnScreen());
    if (const Ref<TutorialBase> tutorial = Global::Instance()->Tutorial) tutorial->Init();
    InterstitialsManager::Instance()->Init();
}

void Game::Update() {
    _touch->Frame();
    _eventTimer.Tick();
    _oneMinuteTimer.Tick();
}

void Game::OnDestroy() {
    if (Global* global = Global::Existing(); global && global->Game == this) global->Game = nullptr;
}

void Game::OnEventTick() {
    ProjectUtils::ClearAnimatedConsums();
    GrassUpdate();
    GiftsUpdate();
    NectarUpdate();
}

void Game::OnOneMinuteTimerTick() { Device::TrimMemory(); }

void Game::ForcePing() { SendOperation(Requests::PlayerPing{}); }
void Game::GotoFriend(std::int64_t shortUid) {
    if (std::exchange(_fpWaitResponse, true)) return;
    const auto answered = [this, shortUid](const std::string& text) {
        _fpWaitResponse = false;
        Net::FriendsGetProfileResponse::FriendsGetProfileResponse answer;
        if (text.empty()) return;
        if (FromJson(text, answer) && answer.NotFound) return FriendUtils::TellHasMovedAway(shortUid);
        auto profile = std::make_shared<Net::AuthResponse::Player>();
        if (std::string error; !FromJson(text, *profile, &error))
            return DebugX::LogWarning("The farm of a friend cannot be read: " + error);
        Global::Instance()->FriendProfile = profile;
        Global::Instance()->IsGoToFriendFarm = true;
        Scenes::Load("Transit");
    };
    SendOperation(Requests::FriendsGetFriendProfile{shortUid}, Alive(this, answered),
                  Alive(this, [this] { _fpWaitResponse = false; }));
}
Sprite Game::GetStiker(std::string_view id) const { return Objects::Factory::Instance().GetStiker(id); }

// ---- modes ---------------------------------------------------------------------------------------

void Game::SetGameMode(::GameMode mode) {
    GameMode = mode;
    if (DialogSystem* dialogs = DialogSystem::Existing()) dialogs->StartUpdateQueue();
}

void Game::SetGMNormal() {
    if (GameMode == GameMode::UseTool) {
        if (MovedElement) MovedElement->EndMove();
    } else if (GameMode != GameMode::Normal) {
        if (Mover) Mover->Cancel();
        MovedBuilding = nullptr;
    }
    SetGameModeNormal();
}

void Game::ResetToolMode() {
    if (GameMode == GameMode::UseTool && MovedElement) MovedElement->ResetElement();
    SetGameModeNormal();
}

// ---- what happens on the farm ----------------------------------------------------------------------

void Game::ReportStart() {
    const auto& service = MyFarm().player.Service;
    auto* data = DataStoreManager::Instance().Data();
    DebugX::Log("Farm create check: InstallTime = " + std::to_string(service.InstallTime) +
                "  LastVisit = " + std::to_string(service.LastVisit));
    AnalyticsManager* analytics = AnalyticsManager::Instance();
    if (!analytics) return;
    // After a visit to a friend the farm opens once more, and neither it nor the program has just started.
    if (const double began = std::exchange(Global::Instance()->SWatchTimer, 0.0); began > 0)
        Guarded(kAnalytics, [&] { analytics->Events_Loading(LoadingStage::game_screen_opened, Time::RealNow() - began); });
    const bool isFirst = data && data->LastRun < 1;
    if (isFirst && service.InstallTime == service.LastVisit) {
        DebugX::Log("Farm created. It's new farm.");
        Guarded(kAnalytics, [&] { analytics->Attribution_FarmCreate(), analytics->Events_FarmCreate(); });
    }
    constexpr double kPause = 5 * 60;  // a shorter one does not begin a new session
    if (!data || (data->LastRun >= 1 && UtcSeconds() - double(data->LastRun) <= kPause)) return;
    data->LastRun = std::int64_t(UtcSeconds());
    DataStoreManager::Instance().DataSave();
    Guarded(kAnalytics, [&] { analytics->Events_FarmStart(); });
}

void Game::OnGridGenerated(const E_GridGenerated& event) {
    if (Mover) Mover->MapChanged();
    if (!event.OnStart) return;
    if (Map) LetPeopleStroll(*Map);
    if (GameUI) GameUI->DialogShowOnStart();
    Invoke("TrimMemory", 1, [] { Device::TrimMemory(); });  // the way here needed more than the farm does
    Moments::Reached("farm");
}

void Game::OnChangeTotalConsum(const E_ChangeTotalConsum& change) {
    auto* data = DataStoreManager::Instance().Data();
    if (!data || change.DeltaAmount == 0) return;
    auto& amounts = change.DeltaAmount < 0 ? data->SessionSpentConsums : data->SessionGetConsums;
    amounts[change.Consum.Type] += std::abs(change.DeltaAmount);
}

// The experience is there. Later levels let the player finish what his hands are doing, and all of them what he is just given.
void Game::OnNeedChangeLevel(const E_NeedChangeLevel& need) {
    if (Session::OnFriendFarm() || _newLevelDialogIsRunning || DialogSystem::IsOpen("DialogNewLevel")) return;
    StartRoutine(*this, OpenNewLevel(need.value <= 3 ? 0 : 3.5f));
}

Routine Game::OpenNewLevel(float delay) {
    _newLevelDialogIsRunning = true;
    if (delay > 0) co_await Seconds(delay);
    while ((GameMode != GameMode::Normal || !Stage::IsFree()) && !DialogSystem::IsOpen("DialogNewLevel")) co_await Seconds(0.1f);
    _newLevelDialogIsRunning = false;
    if (PlayerUtils::MayLevelUp(MyFarm())) co_return SetGameMode(GameMode);  // an answer has raised it meanwhile
    if (Dialog* dialog = DialogSystem::Get("DialogNewLevel"); dialog && dialog->IsClose()) dialog->Open();
}

// How long the last level took: by the calendar, and played.
void Game::OnChangeLevel(const E_ChangeLevel& change) {
    auto* data = DataStoreManager::Instance().Data();
    if (!data) return;
    const double now = UtcSeconds(), since = data->LevelUpTime < 1 ? now - ClockSeconds() : double(data->LevelUpTime);
    data->LevelUpTime = std::int64_t(now);
    Heartbeat::Instance()->CountPlayTime();
    const double played = std::exchange(data->LevelUpIngameTime, 0.0);
    Guarded(kAnalytics, [&] {
        AnalyticsManager::Instance()->Attribution_SendLevelComplete(change.value);
        AnalyticsManager::Instance()->Events_LevelUp(MathUtils::TrueMathRound((now - since) / 86400, 1),
                                                     MathUtils::TrueMathRound(played / 3600, 1));
    });
}

// Once a level, when a good part of its experience is earned.
void Game::OnChangeTotalXP() {
    const Farm farm = MyFarm();
    auto* data = DataStoreManager::Instance().Data();
    const auto* level = farm.config.FindLevel(std::min(farm.player.Level, ProjectUtils::GetConstLong("capLevel")));
    if (!data || data->LastTestXPEventLevel >= farm.player.Level || !level) return;
    constexpr std::int64_t kDividers[] = {2, 10, 20, 40, 60, 80, 100, 120};  // ten levels each
    const std::int64_t tens = (farm.player.Level - 1) / 10,
                       divider = tens >= 0 && tens < std::ssize(kDividers) ? kDividers[tens] : 1;
    const std::int64_t needed = MathUtils::TrueMathRoundToLong(double(level->XpForUp) / double(divider)),
                       now = ProjectUtils::GetTotalConsumAmount("xp");
    if (now < needed) return;
    DebugX::Log("Test XP Event data: needXP = " + std::to_string(needed) + ", nowXP = " + std::to_string(now) +
                ", divider = " + std::to_string(divider));
    data->LastTestXPEventLevel = farm.player.Level;
    DataStoreManager::Instance().DataSave();
}
