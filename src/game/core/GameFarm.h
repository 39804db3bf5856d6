#pragma once

#include <cstdint>

#include "rules/Farm.h"

// The farms that the rules work on. What the rules change here is told to whoever listens. Before a login they are empty.
OwnFarm MyFarm();
Farm FarmOnScreen();  // a friend's during a visit

// While one lives, MyFarm() stands in that second: what an answer brings counts from when it was asked for, as on the server.
class FarmAsOf {
 public:
    explicit FarmAsOf(std::int64_t now);
    ~FarmAsOf();
    FarmAsOf(const FarmAsOf&) = delete;
    FarmAsOf& operator=(const FarmAsOf&) = delete;

 private:
    std::int64_t _before;
};
