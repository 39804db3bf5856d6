#pragma once

#include <cstdint>

#include "rules/Farm.h"

// The farms as the rules take them. What the rules change there raises the game's events. Before a login they are empty.
OwnFarm MyFarm();
Farm FarmOnScreen();  // a friend's during a visit

// While one exists, MyFarm() has this time. What a reply changes counts from the second of its request, as on the server.
class FarmAsOf {
 public:
    explicit FarmAsOf(std::int64_t now);
    ~FarmAsOf();
    FarmAsOf(const FarmAsOf&) = delete;
    FarmAsOf& operator=(const FarmAsOf&) = delete;

 private:
    std::int64_t _before;
};
