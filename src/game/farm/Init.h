#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Names.h"
#include "engine/Routine.h"
#include "game/core/TickTimer.h"
#include "game/services/AnalyticsEnums.h"

class LoadingCanvas;
template <class T>
class Background;
namespace Net::Static {
struct Static;
}

// The start-up, from the empty loading screen to the farm: consent, settings, connection, updates, identity, login,
// configuration. A step that fails tells the player so, and is tried again for as long as it takes.
class Init final : public Component {
 public:
    void Awake() override;
    void Start() override;
    void Update() override;
    void OnDestroy() override;

 private:
    Routine Run();
    Routine AskConsent();
    Routine FetchSettings();
    Routine Connect();
    Routine LoadAssets();
    Routine ChooseIdentity();
    Routine AskStore();
    Routine KeepLastIdentity();
    Routine RememberWhoPlays();
    Routine ProveAccount();
    Routine AdviseGuest();
    Routine LogIn();
    Routine MoveGuest();
    Routine LoadReply(std::string reply);
    Routine LoadConfiguration();
    Routine EnterFarm();
    Routine TellServerMessage(std::string key, std::int64_t seconds);  // then begins again with the first step

    void UseStoreAccount(const std::string& name, const std::string& id);
    void UseGuest();
    void UseGuest(const std::string& id);
    void OnUpdateChecked() { _updateChecked = true; }
    void TellError(const char* key);
    void ConnectionError();
    void PauseStory(bool on);  // while a window covers it
    void ShowHint();
    void Report(LoadingStage stage);

    static constexpr float kRetryPause = 3;  // seconds
    LoadingCanvas* _canvas = nullptr;
    bool _again = false;  // begin again with the first step
    bool _ready = false;  // all steps are done: the farm opens when it is loaded and the story is over
    bool _updateChecked = false;
    bool _configurationTold = false;  // E_StaticDataLoaded was raised for this login
    bool _loggedIn = false;
    std::string _serverError;  // why the server inside the game could not start at the last attempt; the same is logged once
    std::string _storeName, _storeId;  // the store account to which the guest's farm will move

    // Usually the server names the configuration that the device already has. So that is read while the game connects.
    std::shared_ptr<Background<std::shared_ptr<const Net::Static::Static>>> _lastConfiguration;

    float _target = 0, _progress = 0;
    bool _hurried = false;
    double _stageBegan = 0;  // the real time at which the stage began that is reported next
    std::vector<std::string> _hints;
    std::size_t _nextHint = 0;
    bool _showHints = false;
    TickTimer _messageTimer{3000};
    std::shared_ptr<SceneLoad> _farm;
};
