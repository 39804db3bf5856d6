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

// The way from an empty loading screen to the farm: consent, settings, connection, updates, identity, login, configuration. Every
// step that fails says so and is tried again, for as long as it takes.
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
    Routine StayWhoHeWas();
    Routine RememberWhoPlays();
    Routine ProveAccount();
    Routine AdviseGuest();
    Routine LogIn();
    Routine MoveGuest();
    Routine LoadReply(std::string reply);
    Routine LoadConfiguration();
    Routine EnterFarm();
    Routine TellServerMessage(std::string key, std::int64_t seconds);  // and begin the whole way anew

    void UseStoreAccount(const std::string& name, const std::string& id);
    void UseGuest();
    void UseGuest(const std::string& id);
    void OnUpdateChecked() { _updateChecked = true; }
    void TellError(const char* key);
    void ConnectionError();
    void ShowHint();
    void Report(LoadingStage stage);

    static constexpr float kRetryPause = 3;  // seconds
    LoadingCanvas* _canvas = nullptr;
    bool _again = false;  // the whole way from its beginning
    bool _ready = false;  // the farm may be entered as far as the steps are concerned
    bool _updateChecked = false;
    bool _configurationTold = false;  // E_StaticDataLoaded was raised for this login
    bool _loggedIn = false;
    std::string _storeName, _storeId;  // of the account that the guest's farm shall move to

    // Most often the server means the configuration that the device has, so that is read while the server is asked.
    std::shared_ptr<Background<std::shared_ptr<const Net::Static::Static>>> _lastConfiguration;

    float _target = 0, _progress = 0;
    bool _hurried = false;
    double _stageBegan = 0;  // what the makers hear of next
    std::vector<std::string> _hints;
    std::size_t _nextHint = 0;
    bool _showHints = false;
    TickTimer _messageTimer{3000};
    std::shared_ptr<SceneLoad> _farm;
};
