#pragma once

#include "engine/Object.h"
#include "game/core/TickTimer.h"

struct E_BuildingMove;
struct E_ChangeLevel;

// The player's offers, in a column on the main screen: those that end soonest, as far as the lucky coin and the piggy bank leave
// places. It asks the server for others when one has ended.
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
    std::int64_t _pause = 0, _nextTry = 0;  // after a failure
};
