#pragma once

#include "engine/Component.h"

// Opens the calendar when there is a gift to take: when the farm opens, after midnight, and when the player reaches the level
// for the calendar.
class DailyBonusManager final : public Component {
 public:
    static void ShowOnStart();
    void Start() override;

 private:
    void OnNewDay() { ShowOnStart(); }
    void OnChangeLevel();
};
