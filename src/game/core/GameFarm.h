#pragma once

#include <functional>

#include "rules/Farm.h"

// The farms that the rules work on. What the rules change here is told to whoever listens. Before a login they are empty.
Farm MyFarm();
Farm FarmOnScreen();  // a friend's during a visit

// A step of the player's tasks; the tasks hang themselves in here.
struct TaskProgress {
    static inline std::function<void(TaskType type, std::int64_t amount, std::string_view payload)> Happened;
};
