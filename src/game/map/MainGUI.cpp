#include "game/map/MainGUI.h"

#include <algorithm>
#include <utility>

#include "base/Lookup.h"
#include "base/StringUtils.h"
#include "engine/Input.h"
#include "engine/Sound.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/GoTo.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/AppEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/ServerEvents.h"
#include "game/core/events/WindowEvents.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingUtils.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/MainCameraController.h"
#include "game/map/SelectorBuild.h"
#include "game/map/StorageGauge.h"
#include "game/net/MessageRestart.h"
#include "game/ui/BaseElement.h"
#include "game/ui/CommonDialogs.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Static.h"
#include "rules/LevelUp.h"

namespace {

constexpr float kSlideSeconds = 0.5f, kStaysOut = 5;
constexpr int kSounds = 10;  // at the same time

Game* TheGame() { return Game::Here(); }
bool Visiting() { return Session::OnFriendFarm(); }

void SlideTo(Object& panel, const Object& place) {
    Tweens::Kill(panel);
    MoveTo(panel, place.Position().xy(), kSlideSeconds);
}

}  // namespace

void MainGUI::Awake() {
    const auto find = [this](StorageType type, std::string_view kind, const std::string& name) {
        return Storage{type, kind, Host().Need(name), Host().Need(name + "Closed"), Host().Need(name + "Opened")};
    };
    _barn = find(StorageType::Barn, "barn", "Barn");
    _silo = find(StorageType::Silo, "silo", "Silo");
    for (int i = 0; i < kSounds; ++i) _audioSources.push_back(&Host().Add<AudioSource>());
    UIUtils::MainScreenSound = [gui = Ref(this)](std::string_view clip) {
        if (gui) gui->PlayOneShot(clip);
    };
    Inventory::Windows::ShowStorage = [gui = Ref(this)](StorageType storage) {
        if (gui) gui->ShowStorage(storage == StorageType::Barn ? gui->_barn : gui->_silo);
    };

    const auto click = [this](std::string_view name, std::function<void()> call) {
        Host().Need<Button>(name).OnClick.Listen(*this, std::move(call));
    };
    click("ButtonShop", [this] { ButtonShop_Click(); });
    click("ButtonBuyHard", [this] { DialogBankOpen("ruby"); });
    click("ButtonBuySoft", [this] { DialogBankOpen("coins"); });
    click("ButtonZoomIn", [] { TheGame()->CamController->ZoomIn(); });
    click("ButtonZoomOut", [] { TheGame()->CamController->ZoomOut(); });
    click("ButtonSound", [this] { SwitchOption(false); });
    click("ButtonMusic", [this] { SwitchOption(true); });
    click("ButtonMoveBuildings", [this] { ButtonMoveBuildings(); });
    click("ButtonStopMoveBuildings", [this] { ButtonStopMoveBuildings(); });
    click("ButtonOptions", [this] { ButtonOptions_Click(); });
    click("ButtonExit", [this] { ButtonExit(); });
    click("ButtonSideMenu", [this] { SideMenuToggle(); });
    click("Barn", [this] { ClickStorage(_barn); });
    click("Silo", [this] { ClickStorage(_silo); });
}

void MainGUI::Start() {
    CurrencysRefresh();
    ExperienceRefresh();
    UpdateBarnCapacity();
    UpdateSiloCapacity();
    for (const Storage& storage : {_barn, _silo}) storage.panel->SetPosition(storage.closed->Position());

    for (const char* name : {"ButtonBuyHard", "ButtonBuySoft", "ButtonOptions"}) Host().Need(name).SetActive(!Visiting());
    ShowOptions();
    ShowMode();

    EventManager::AddListener<&MainGUI::OnCoins>(this);
    EventManager::AddListener<&MainGUI::OnRuby>(this);
    EventManager::AddListener<E_ChangeMainXP, &MainGUI::OnXP>(this);
    EventManager::AddListener<&MainGUI::OnConsum>(this);
    EventManager::AddListener<E_ChangeLevel, &MainGUI::ExperienceRefresh>(this);
    EventManager::AddListener<&MainGUI::OnCapacity>(this);
    EventManager::AddListener<&MainGUI::OnDialogClose>(this);
    EventManager::AddListener<&MainGUI::OnServerRestart>(this);
    // The restart may have been announced while the player was on another farm or on the way here.
    if (const std::int64_t left = Global::Instance()->ServerRestartsAt - GameClock::Now(); left > 0)
        OnServerRestart({EClientRestartReason::ServerRestart, std::int32_t(left)});
    EventManager::AddListener<E_ChangeOptions, &MainGUI::ShowOptions>(this);
    if (DialogSystem* dialogs = DialogSystem::Here())
        dialogs->OnApplicationTryExit.Listen(*this, [this] {
            constexpr double kAMoment = 1;  // seconds; right after a window has closed, the back key was meant for that window
            if (Time::Now() - _windowSeenAt > kAMoment) ButtonExit();
        });
}

void MainGUI::Update() {
    if (DialogSystem::OpenedCount() + PanelSystem::OpenedCount() > 0) _windowSeenAt = Time::Now();
    StepStorage(_silo);
    StepStorage(_barn);
    PlaceMessage();
    const Game* game = TheGame();
    if (!game) return;
    if (std::exchange(_gameMode, game->GameMode) != game->GameMode) ShowMode();
    if (Input::KeyDown(Key::Escape) && !Game::IsCovered()) BackKey();
}

// ---- counters ---------------------------------------------------------------------------------------

void MainGUI::CurrencysRefresh() {
    Host().Need<Label>("Coins").SetText(StringUtils::PrettyBigNumber(ProjectUtils::GetMainConsumAmount("coins")));
    Host().Need<Label>("Ruby").SetText(StringUtils::PrettyBigNumber(ProjectUtils::GetMainConsumAmount("ruby")));
}

void MainGUI::ExperienceRefresh() {
    constexpr float kEmpty = 0.05f;  // the part of the bar that the star covers
    const Farm farm = MyFarm();
    if (const std::int64_t needed = PlayerUtils::GetXpForUp(farm); needed >= 1) {
        const std::int64_t xp = ProjectUtils::GetMainConsumAmount("xp");
        const float share = float(xp) / float(needed);
        Host().Need<Image>("ExpFill").Fill.amount = share + (1 - share) * kEmpty;
        if (xp >= needed) {
            constexpr float kBeat = 0.3f;
            constexpr int kBeats = 12;  // until the window of the new level opens
            Object& star = Host().Need("ExpIcon");
            Tweens::Kill(star);  // the pulse of the experience that has just arrived
            star.SetScale(1);
            ScaleTo(star, 1.3f, kBeat).SetEase(Ease::InOutQuad).SetLoops(kBeats, LoopType::Yoyo);
            EventManager::TriggerEvent(E_NeedChangeLevel{std::int32_t(farm.player.Level + 1)});
        }
    }
    Host().Need<Label>("ExpLevel").SetText(farm.player.Level);
}

void MainGUI::UpdateCapacity(const Storage& storage) { storage.panel->Get<StorageGauge>()->Show(storage.type); }

void MainGUI::Pulse(std::string_view icon) {
    Object& object = Host().Need(icon);
    Tweens::Kill(object);
    object.SetScale(1);
    ScaleTo(object, 1.2f, 0.1f).SetLoops(2, LoopType::Yoyo);
}

void MainGUI::AnimateShopGetter(const std::string& kind) {
    Pulse("ShopIcon");
    GameUI::Tell(Host().Need("ShopIcon").Rect->OnScreen().Center(),
                 LocalizeManager::Get("shop.kept", {{"build", LocalizeManager::Get("builds." + kind)}}));
}

void MainGUI::PlayNext(Scale& scale) {
    constexpr int kSteps = 6;
    constexpr double kSoon = 0.5;
    scale.step = scale.last >= 0 && Time::Now() - scale.last < kSoon ? std::min(scale.step + 1, kSteps) : 1;
    scale.last = Time::Now();
    PlayOneShot(std::string(scale.sound) + std::to_string(scale.step));
}

void MainGUI::OnCoins(const E_ChangeMainCoins& change) {
    if (change.DeltaAmount == 0) return;
    Pulse("CoinsIcon");
    PlayNext(_coins);
    CurrencysRefresh();
}

void MainGUI::OnRuby(const E_ChangeMainRuby& change) {
    if (change.DeltaAmount == 0) return;
    Pulse("RubyIcon");
    PlayOneShot("ruby");
    CurrencysRefresh();
}

void MainGUI::OnXP() {
    Pulse("ExpIcon");
    PlayNext(_stars);
    ExperienceRefresh();
}

void MainGUI::OnConsum(const E_ChangeMainConsum& change) {
    const auto type = Inventory::StorageOf(MyFarm().config, change.Consum.Type);
    if (!type) return;
    const Storage& storage = *type == StorageType::Barn ? _barn : _silo;
    UpdateCapacity(storage);
    if (change.DeltaAmount <= 0) return;
    Pulse(*type == StorageType::Barn ? "BarnIcon" : "SiloIcon");
    PlayOneShot("gain");
}

void MainGUI::OnCapacity(const E_ChangeStorageCapacity& change) {
    UpdateCapacity(change.Type == StorageType::Barn ? _barn : _silo);
}

void MainGUI::OnDialogClose(const E_DialogClose& event) {
    if (event.DialogType != "DialogNewLevel") return;
    ExperienceRefresh();
    CurrencysRefresh();  // the window has let everything land that still flew
}

void MainGUI::OnServerRestart(const SE_ServerRestart& event) {
    if (_message) _message->Destroy();  // it may have been announced before
    _message = MessageRestart::Show(Host().Need("MessageSlot"), event.Reason, event.Duration);
}

// Keeps the notice of a restart visible while windows are open.
void MainGUI::PlaceMessage() {
    if (!_message) return;
    Object& place = DialogSystem::OpenedCount() > 0 ? *GameUI::Here()->MessageOverWindows : Host().Need("MessageSlot");
    if (_message->Parent() != &place) _message->SetParent(&place);
}

// ---- panels that slide --------------------------------------------------------------------------------

void MainGUI::ShowStorage(Storage& storage) {
    if (storage.secondsLeft <= 0) {
        UpdateCapacity(storage);  // a bonus may have begun or ended meanwhile
        SlideTo(*storage.panel, *storage.opened);
    }
    storage.secondsLeft = kStaysOut;
}

void MainGUI::StepStorage(Storage& storage) {
    if (storage.secondsLeft <= 0) return;
    storage.secondsLeft -= Time::Delta();
    if (storage.secondsLeft <= 0) SlideTo(*storage.panel, *storage.closed);
}

void MainGUI::SideMenuToggle() {
    Object& menu = Host().Need("SideMenu");
    Tweens::Kill(menu);
    _sideMenuOpened = !_sideMenuOpened;
    Host().Need("SideMenuOpened").Need("IsOpen").SetActive(_sideMenuOpened);  // so that arrows at the edge keep clear of it
    MoveTo(menu, Host().Need(_sideMenuOpened ? "SideMenuOpened" : "SideMenuClosed").Position().xy(), kSlideSeconds)
        .OnComplete([] { EventManager::TriggerEvent(E_MainGUISideMenuToggle{}); });
    menu.Need<Image>("Arrow").SetSprite(_sideMenuOpened ? "ui/arrow_left" : "ui/arrow_right");
}

// ---- buttons ------------------------------------------------------------------------------------------

void MainGUI::ClickStorage(const Storage& storage) {
    if (TheGame()->GameMode != GameMode::Normal) return;
    const Building* building = BuildingUtils::GetBuildingByType(storage.kind);
    if (!building || !building->Behavior) return;
    building->Behavior->Activate();
    building->Behavior->CenterCamOnMe(BuildingBehaviour::Zoom::Near);
}

void MainGUI::ButtonShop_Click() {
    if (TheGame()->GameMode == GameMode::Normal) DialogSystem::Open(Visiting() ? "DialogShopFriend" : "DialogShop");
}

void MainGUI::DialogBankOpen(std::string_view bankId) {
    const GameMode mode = TheGame()->GameMode;
    if (Visiting() || (mode != GameMode::Normal && mode != GameMode::BuildingMove)) return;
    if (mode == GameMode::BuildingMove) ButtonStopMoveBuildings();
    GoTo::Bank(bankId);
}

void MainGUI::ButtonOptions_Click() {
    const GameMode mode = TheGame()->GameMode;
    if (Visiting() || (mode != GameMode::Normal && mode != GameMode::BuildingMove)) return;
    if (mode == GameMode::BuildingMove) ButtonStopMoveBuildings();
    DialogSystem::Open("DialogOptions");
}

void MainGUI::ButtonExit() { AskToLeave(); }

void MainGUI::SwitchOption(bool music) {
    auto& options = DataStoreManager::Instance().Options();
    bool& option = music ? options.Music : options.SoundFX;
    option = !option;
    DataStoreManager::Instance().OptionsSave();
    EventManager::TriggerEvent(E_ChangeOptions{});
}

void MainGUI::ShowOptions() {
    const auto& options = DataStoreManager::Instance().Options();
    Host().Need("ButtonSound").Need("Off").SetActive(!options.SoundFX);
    Host().Need("ButtonMusic").Need("Off").SetActive(!options.Music);
}

void MainGUI::BackKey() {
    const GameMode mode = TheGame()->GameMode;
    if (mode == GameMode::BuildingMove) return ButtonStopMoveBuildings();
    if (mode == GameMode::ConstructionBuilding) {
        if (Panel* panel = PanelSystem::Get("PanelBuildingMove")) panel->Leave();
        return;
    }
    if (DialogSystem::OpenedCount() == 0 && PanelSystem::OpenedCount() > 0) {
        TheGame()->SelectorBuild->Hide();
        return PanelSystem::CloseAll();
    }
    DialogSystem::BackCloseLast();
}

// ---- moving buildings ------------------------------------------------------------------------------------

void MainGUI::ShowMode() {
    const Game* game = TheGame();
    const bool moving = _gameMode == GameMode::BuildingMove;
    Host().Need<UIEffect>("ButtonShop").Factor = _gameMode == GameMode::Normal ? 0 : 1;
    Host().Need("ButtonMoveBuildings").SetActive(_gameMode == GameMode::Normal && !Visiting() && game && game->Mover);
    Host().Need("ButtonStopMoveBuildings").SetActive(moving);
    Host().Need("HeaderMoveBuildings").SetActive(moving);
}

void MainGUI::ButtonMoveBuildings() {
    Game& game = *TheGame();
    if (game.SelectorBuild) game.SelectorBuild->Hide();
    PanelSystem::CloseAll(true);
    DialogSystem::CloseAll(true);
    game.SetGameMode(GameMode::BuildingMove);
}

void MainGUI::ButtonStopMoveBuildings() {
    TheGame()->SetGMNormal();  // a building on the finger goes back to its place
    PanelSystem::Close("PanelBuildingMove");
    EventManager::TriggerEvent(E_PanelBuildingMoveClose{});
}

// ---- sounds ---------------------------------------------------------------------------------------------

void MainGUI::PlayOneShot(std::string_view clipName) {
    if (clipName.empty() || Global::Instance()->Mute || !DataStoreManager::Instance().Options().SoundFX) return;
    const std::string clip = Objects::Factory::Instance().GetSound(clipName);
    if (clip.empty()) return DebugX::LogWarning("Sound \"" + std::string(clipName) + "\" not found.");
    const auto free =
        std::find_if(_audioSources.begin(), _audioSources.end(), [](AudioSource* source) { return !source->IsPlaying(); });
    if (free == _audioSources.end()) return;
    constexpr std::string_view kMoments[] = {"levelup", "chest", "reward", "build"};
    (*free)->LowersMusic = Contains(kMoments, clipName);
    (*free)->Play(clip);
}

// ---- the experience bar: while it is pressed, it shows how much is missing ---------------------------------

class MainGUIExperience final : public Component, public IPointerDown, public IPointerUp {
 public:
    void OnPointerDown(PointerEvent&) override {
        Invoke("ShowMissing", 0.13f, [this] { ShowMissing(); });
    }
    void OnPointerUp(PointerEvent&) override {
        CancelInvokes();
        Tooltip::EndAbout(Host());
    }

 private:
    void ShowMissing() {
        const Farm farm = MyFarm();
        const auto* product = farm.config.FindProduct("xp");
        auto* panel = product ? PanelSystem::Get<PanelProductDescription>() : nullptr;
        if (panel)
            panel->OpenWithDescription(*Host().Rect, *product,
                                       StringUtils::PrettyBigNumber(ProjectUtils::GetMainConsumAmount("xp")) + "/" +
                                           StringUtils::PrettyBigNumber(PlayerUtils::GetXpForUp(farm)));
    }
};

template Component& AddNamed<MainGUI>(Object&);
template Component& AddNamed<MainGUIExperience>(Object&);
