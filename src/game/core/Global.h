#pragma once

#include "game/core/CodeMeter.h"
#include "game/core/DebugX.h"
#include "game/core/GameClock.h"
#include "game/core/KindLists.h"
#include "game/core/Purse.h"
#include "game/core/ServerAddress.h"
#include "game/core/Session.h"
#include "game/core/Singleton.h"

class Game;
class TutorialBase;
class DebugConsoleInit;
class FpsMonitorInit;

// The state of the running game. Each part has a header of its own; this one holds only what belongs to no part.
class Global final : public Singleton<Global>,
                     public Session,
                     public GameClock,
                     public Purse,
                     public KindLists,
                     public ServerAddress {
 public:
    enum class InputPlatform { Mouse = 0, Touch, Multitouch, WebMultitouch };

    // ---- the scene
    Ref<::Game> Game;
    Ref<TutorialBase> Tutorial;  // exists as long as the farm's scene
    Ref<DebugConsoleInit> DebugConsole;
    Ref<FpsMonitorInit> FpsMonitor;
    InputPlatform InpPlatform = InputPlatform::Mouse;  // the device used last: a computer may have a mouse and a touch screen
    std::vector<std::string> NonProducedProducts;      // goods for which the player has no building yet
    bool BoatRentalBeginDialogIsShown = false;         // to the current player, in this run
    float FriendsListOffsetX = 0;
    bool FriendsListIsOpen = false, FriendsTabIsOpen = true;
    bool Mute = false;
    bool GameActive = true;  // false: fewer pings, and nothing on the farm grows by itself

    void Init();  // call at every start or restart of the game; a restart begins a new session
    void ReInit();
    void LogInpPlatform() const;
    ::CodeMeter CodeMeter;
    double Starttimer = 0;   // real time at which the loading scene began
    double SWatchTimer = 0;  // real time at which the farm began to load

    Global();
    ~Global() override;
    void Start() override { Update(); }
    void Update() override;

 private:
    void FirstInit();
    void UpdateInputPlatform();
    void ReleaseOnDestroy() override;

    EngineLogger _logger;
    bool _initialize = false;
};

extern template class Singleton<Global>;
