#pragma once

#include <string_view>
#include <vector>

#include "engine/Names.h"
#include "engine/Object.h"
#include "game/map/GameMode.h"

enum class StorageType : int;
struct E_ChangeMainCoins;
struct E_ChangeMainConsum;
struct E_ChangeMainRuby;
struct E_ChangeStorageCapacity;
struct E_DialogClose;
struct SE_ServerRestart;

// The counters and buttons of the main screen: GameUI::Here()->MainGUI.
class MainGUI final : public Component {
 public:
    void PlayOneShot(std::string_view clipName);  // called by UIUtils::PlayOneShot

    // The storage's panel slides out and stays until five seconds after the last call.
    void SiloShow() { ShowStorage(_silo); }
    void BarnShow() { ShowStorage(_barn); }
    void AnimateShopGetter(const std::string& kind);  // call it when a building of that kind has flown to the shop button

    void ButtonMoveBuildings();  // begins the mode in which a tap picks up a building
    void ButtonStopMoveBuildings();
    void ButtonExit();  // asks whether to end the game

    void CurrencysRefresh();
    void ExperienceRefresh();
    void UpdateBarnCapacity() { UpdateCapacity(_barn); }
    void UpdateSiloCapacity() { UpdateCapacity(_silo); }

    void Awake() override;
    void Start() override;
    void Update() override;

 private:
    struct Storage {
        StorageType type;
        std::string_view kind;              // "barn"
        Ref<Object> panel, closed, opened;  // the panel slides between the two places
        float secondsLeft = 0;
    };
    Storage _barn, _silo;

    void ShowStorage(Storage& storage);
    void UpdateCapacity(const Storage& storage);
    void PlaceMessage();
    Ref<Object> _message;  // the notice that the server restarts
    void ClickStorage(const Storage& storage);
    void StepStorage(Storage& storage);
    void Pulse(std::string_view icon);
    struct Scale {  // sounds of goods that land: each is higher if it follows soon after the last
        std::string_view sound;
        int step = 0;
        double last = -1;
    };
    void PlayNext(Scale& scale);

    void ButtonShop_Click();
    void DialogBankOpen(std::string_view bankId);
    void ButtonOptions_Click();
    void SideMenuToggle();
    void SwitchOption(bool music);
    void ShowOptions();
    void ShowMode();
    void BackKey();

    void OnCoins(const E_ChangeMainCoins& change);
    void OnRuby(const E_ChangeMainRuby& change);
    void OnXP();
    void OnConsum(const E_ChangeMainConsum& change);
    void OnCapacity(const E_ChangeStorageCapacity& change);
    void OnDialogClose(const E_DialogClose& event);
    void OnServerRestart(const SE_ServerRestart& event);

    std::vector<AudioSource*> _audioSources;
    Scale _coins{"coin_"}, _stars{"xp_"};
    GameMode _gameMode = GameMode::Normal;
    double _windowSeenAt = -1;  // when a window was last open
    bool _sideMenuOpened = false;
};
