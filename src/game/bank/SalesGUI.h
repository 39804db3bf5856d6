#pragma once

#include "engine/Object.h"
#include "game/core/TickTimer.h"

struct E_BuildingMove;
struct E_ChangeLevel;

// The column of the player's offers on the main screen. It shows those that end first, as many as there are places besides the
// lucky coin and the piggy bank. When one has ended, or may return after its pause, and on each new day, it requests new ones
// from the server, and a new lucky coin.
class SalesGUI final : public Component {
 public:
    void Start() override;
    void Update() override { _timer.Tick(); }

 private:
    void Redraw();
    void OneSecondUpdate();
    void OnChangeLevel(const E_ChangeLevel& event);
    void OnBuildingMove(const E_BuildingMove& event);
    void UpdateSales();
    void Failed();

    TickTimer _timer{1000};
    bool _waitResponse = false;
    std::int64_t _pause = 0, _nextTry = 0;  // after a failed request: seconds to wait, and the time of the next attempt
};
