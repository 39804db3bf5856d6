#pragma once

#include "engine/Names.h"
#include "records/Consum.h"

// What something costs, a cell each with what the player has of it. False when it costs nothing.
bool ShowNeeds(Object& content, const Consums& price);
void RefreshNeeds(Object& content);  // after a change of the stock
