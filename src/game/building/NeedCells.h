#pragma once

#include "engine/Names.h"
#include "records/Consum.h"

// Shows a price: a cell for each of the goods, with the amount that the player has. False when there is nothing to pay.
bool ShowNeeds(Object& content, const Consums& price);
void RefreshNeeds(Object& content);  // call it when the player's goods have changed
