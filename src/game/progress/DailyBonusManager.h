#pragma once

#include "engine/Component.h"

// Shows the calendar when a present waits in it: when the farm opens, after midnight, and when the player's level brings him one.
class DailyBonusManager final : public Component {
 public:
    static void ShowOnStart();
    void Start() override;

 private:
    void OnNewDay() { ShowOnStart(); }
    void OnChangeLevel();
};
