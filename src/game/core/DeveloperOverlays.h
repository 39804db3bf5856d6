#pragma once

#include <deque>
#include <string>

#include "engine/Component.h"
#include "game/core/TickTimer.h"

// A display above the game for developers, and for players who switched it on.
class DeveloperOverlay : public Component {
 public:
    // Creates both displays at the first start. Call it at every start, as a restart removes all listeners.
    static void InitAll();
    void UpdateVisibility();  // shows or hides it, by the player's rights and the saved option

 protected:
    virtual bool IsSwitchedOn() const = 0;
};

// Shows the frames per second and the longest frame.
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

// Shows the last lines of the log.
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

// Logs the size of the screen half a second after it last changed.
class CameraScreenInfo final : public Component {
 public:
    void Start() override;

 private:
    void InitAndPrint();
};
