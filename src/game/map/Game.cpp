#include "game/map/Game.h"

#include "base/Lookup.h"
#include "engine/Input.h"
#include "engine/World.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/TutorialBase.h"
#include "game/core/events/SocialEvents.h"
#include "game/map/BuildingMover.h"
#include "game/map/BuildingUtils.h"
#include "game/map/GameUI.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "game/map/MovedElement.h"
#include "game/map/TouchInput.h"
#include "game/net/Operation.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "platform/Adverts.h"
#include "platform/PaymentSheet.h"
#include "records/Player.h"
#include "records/Social.h"
#include "records/requests/Player.h"
#include "records/requests/Social.h"

namespace {

// The dialogs that may open while a building is being placed or a tool is used. All others end that.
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
        return game && game->GameMode == GameMode::Normal && !game->NewLevelWaits && !game->IsInPanel() && !IsCovered();
    };
    DialogSystem::IsPlayerLed = [] {
        const Ref<TutorialBase> guide = Global::Instance()->Tutorial;
        return guide && guide->IsLeading();
    };
    IsRepairedBoatPier = BuildingUtils::GetBuildingCountOnMap("pier") > 0;
}

void Game::Start() {
    if (DialogSystem* dialogs = DialogSystem::Here())
        dialogs->OnDialogOpen.Listen(*this, [this](Dialog& dialog) {
            if (dialog.Name() == "DialogNetworkError" && GameMode == GameMode::UseTool) ResetToolMode();
            if (KeepsTheMode(dialog.Name())) return;
            PanelSystem::CloseAll(true);
            SetGMNormal();
        });
}

void Game::Update() { _touch->UpdateTouches(); }

bool Game::IsInPanel() const {
    constexpr double kChooses = 5, kReads = 20;  // seconds
    return Input::IdleSeconds() < (Global::Instance()->FriendsListIsOpen ? kReads
                                   : PanelSystem::OpenedCount() > 0      ? kChooses
                                                                         : 0);
}

bool Game::HasGoneOn() const {
    const std::int64_t waited = GameClock::NowAtHome() - MyFarm().now;  // whole seconds
    return GameMode != GameMode::Normal || PanelSystem::OpenedCount() > 0 || Input::IdleSeconds() < double(waited - 1);
}

bool Game::IsCovered() { return Adverts::IsOnScreen() || IsAskedToPay(); }

void Game::OnDestroy() {
    if (Global* global = Global::Existing(); global && global->Game == this) global->Game = nullptr;
}

void Game::ForcePing() { SendOperation(Requests::PlayerPing{}); }
void Game::GotoFriend(std::int64_t shortUid) {
    if (std::exchange(_fpWaitResponse, true)) return;
    const auto answered = [this, shortUid](const std::shared_ptr<Net::AuthResponse::Player>& profile) {
        _fpWaitResponse = false;
        if (!profile) return EventManager::TriggerEvent(E_PlayerHasMovedAway{shortUid});
        if (!Session::OnFriendFarm() && CamController)
            Global::Instance()->LeftHomeAt = CamController->Host().WorldPosition().xy();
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
        if (Mover) Mover->CancelMoveBuilding();
        MovedBuilding = nullptr;
    }
    SetGameModeNormal();
}

void Game::ResetToolMode() {
    if (GameMode == GameMode::UseTool && MovedElement) MovedElement->ResetElement();
    SetGameModeNormal();
}
