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

// What the game knows while it runs, under one name. Each part has a header of its own; only what belongs to none stands here.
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
    Ref<TutorialBase> Tutorial;  // there while the farm is
    Ref<DebugConsoleInit> DebugConsole;
    Ref<FpsMonitorInit> FpsMonitor;
    InputPlatform InpPlatform = InputPlatform::Mouse;  // of the hand that moved last: a computer may have both
    std::vector<std::string> NonProducedProducts;      // that no building of the player makes
    bool BoatRentalBeginDialogIsShown = false;         // to who plays now, in this run
    float FriendsListOffsetX = 0;
    bool FriendsListIsOpen = false, FriendsTabIsOpen = true;
    bool Mute = false;
    bool GameActive = true;  // while not, pings are rare and nothing grows by itself

    void Init();  // at the start of every run of the start-up chain; from the second on it begins a new session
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
    void FollowHand();
    void ReleaseOnDestroy() override;

    EngineLogger _logger;
    bool _initialize = false;
};

extern template class Singleton<Global>;
