#pragma once

#include <deque>
#include <string>

#include "engine/Component.h"
#include "game/core/TickTimer.h"

// What developers see above the game, and players who switched it on.
class DeveloperOverlay : public Component {
 public:
    // Makes both, once a run; on every later start they follow the new login.
    static void InitAll();
    void Follow();  // shows itself to a developer, or by the saved option

 protected:
    virtual bool IsSwitchedOn() const = 0;
};

// Frames a second and the longest frame.
class FpsMonitorInit final : public DeveloperOverlay {
 public:
    void Awake() override;
    void Update() override;

 private:
    bool IsSwitchedOn() const override;
    void Write();
    int _frames = 0;
    float _longest = 0;
    TickTimer _timer{1000};
};

// The last lines of the log.
class DebugConsoleInit final : public DeveloperOverlay {
 public:
    void Awake() override;
    void Update() override;
    void OnDestroy() override;

 private:
    bool IsSwitchedOn() const override;
    std::deque<std::string> _lines;
    bool _changed = false;
    int _sink = 0;
};

// Tells the size of the screen whenever it has settled on another one.
class CameraScreenInfo final : public Component {
 public:
    void Start() override;

 private:
    void InitAndPrint();
};
