#pragma once

#include <cstdint>

#include "base/Owner.h"

class GreenhouseBehaviour;

// The greenhouse contest.
struct E_VegetablesUpdate {};
struct E_VegetablesGreenhouseUpdate {};
struct E_VegetablesGreenhouseChangeState {
    Ref<GreenhouseBehaviour> Behaviour;
};
struct E_VegetablesGreenhouseRefillEnergy {
    std::int32_t RefillAmount;
};
struct E_VegetablesVegetableFriendHelp {
    Ref<GreenhouseBehaviour> Behaviour;
};
struct E_VegetablesUpdateLocalRating {};
