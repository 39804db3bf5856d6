#pragma once

#include "game/core/Callback.h"

class Building;

// Clears away a plant that gives no more. That costs a tool; who has none is offered some.
void RemovePlant(Building& building, Callback<> endRemove, Callback<> failRemove);
