#pragma once

#include "rules/Farm.h"

// The farms that the rules work on. What the rules change here is told to whoever listens. Before a login they are empty.
OwnFarm MyFarm();
Farm FarmOnScreen();  // a friend's during a visit
