#include "game/map/Game.h"

#include "base/EnumerableEx.h"
#include "engine/Moments.h"
#include "game/core/DebugX.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/AppEvents.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/data/DataStoreManager.h"
#include "game/map/BuildingMover.h"
#include "game/map/BuildingUtils.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "game/map/SelectorBuild.h"
#include "game/map/TouchInput.h"
#include "game/net/Operation.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/MovedElement.h"
#include "game/ui/PanelSystem.h"
#include "records/requests/Player.h"

Game::Game() : _touch(std::make_unique<TouchInput>(*this)) {}
Game::~Game() = default;

void Game::Awake() {
    Global::Instance()->Game = this;
    IsRepairedBoatPier = BuildingUtils::GetBuildingCountOnMap("pier") > 0;
    _eventTimer.Add<&Game::OnEventTick>(this);
    _oneMinuteTimer.Add<&Game::OnOneMinuteTimerTick>(this);
}

void Game::Start() {
    _eventTimer.Start();
    _oneMinuteTimer.Start();
    const auto& service = FarmOnScreen().player.Service;
    DebugX::Log("Farm create check: InstallTime = " + std::to_string(service.InstallTime) + "  LastVisit = " + std::to_string(service.LastVisit));
    if (service.InstallTime == service.LastVisit) DebugX::Log("Farm created. It's new farm.");

    EventManager::AddListener<&Game::OnChangeLevel>(this);
    EventManager::AddListener<&Game::OnChangeTotalConsum>(this);
    EventManager::AddListener<&Game::OnGridGenerated>(this);
    EventManager::AddListener<E_ChangeTotalXP, &Game::OnChangeTotalXP>(this);
    if (DialogSystem* dialogs = DialogSystem::Here()) dialogs->OnDialogOpen.Listen(*this, [this](Dialog& dialog) { OnDialogOpen(dialog); });
    Global::Instance()->NonProducedProducts = BuildingUtils::GetNonProducedProducts();
}

void Game::Update() {
    _touch->Frame();
    _eventTimer.Tick();
    _oneMinuteTimer.Tick();
}

void Game::OnDestroy() {
    _eventTimer.Stop();
    _oneMinuteTimer.Stop();
    if (Global* global = Global::Existing(); global && global->Game == this) global->Game = nullptr;
}

void Game::OnEventTick() { ProjectUtils::ClearAnimatedConsums(); }
void Game::OnOneMinuteTimerTick() {}

void Game::ForcePing() { SendOperation(Requests::PlayerPing{}); }
Sprite Game::GetStiker(std::string_view id) const { return Objects::Factory::Instance().GetStiker(id); }

// ---- modes ---------------------------------------------------------------------------------------

void Game::SetGameMode(::GameMode mode) {
    GameMode = mode;
    if (DialogSystem* dialogs = DialogSystem::Here()) dialogs->StartUpdateQueue();
}

void Game::SetGMNormal() {
    if (GameMode == GameMode::UseTool && MovedElement) MovedElement->EndMove();
    else if (GameMode != GameMode::Normal && Mover) Mover->Cancel();
    MovedBuilding = nullptr;
    SetGameModeNormal();
}

void Game::ResetToolMode() {
    if (GameMode == GameMode::UseTool && MovedElement) MovedElement->ResetElement();
    SetGameModeNormal();
}

// A new window ends what the hands were doing, unless it belongs to it.
void Game::OnDialogOpen(const Dialog& dialog) {
    constexpr std::string_view kBesides[] = {"DialogBuyItem", "DialogWarning", "DialogConfirm", "DialogStorageIsFull", "DialogNetworkError", "DialogNewAchieves"};
    if (std::find(std::begin(kBesides), std::end(kBesides), dialog.Name()) != std::end(kBesides)) return;
    PanelSystem::CloseAll(true);
    SetGMNormal();
}

// ---- what happens on the farm ----------------------------------------------------------------------

void Game::OnGridGenerated(const E_GridGenerated& event) {
    if (event.OnStart) Moments::Reached("farm");
    if (Mover) Mover->MapChanged();
}

void Game::OnChangeTotalConsum(const E_ChangeTotalConsum& change) {
    auto* data = DataStoreManager::Instance().Data();
    if (!data || change.DeltaAmount == 0) return;
    auto& amounts = change.DeltaAmount < 0 ? data->SessionSpentConsums : data->SessionGetConsums;
    amounts[change.Consum.Type] += std::abs(change.DeltaAmount);
}

void Game::OnChangeLevel(const E_ChangeLevel&) {}
void Game::OnChangeTotalXP() {}
void Game::IngameTestEvent() {}
