#pragma once

#include "game/core/Callback.h"

class Building;

// Asks whether the player wants to watch an advert for more strikes, and shows the best rewards that are still hidden.
void ConfirmAdsMine(Callback<bool> answer);
// Opens the panel with the time until the tunnel's next customer comes, and the price to skip it.
void OpenOrderProcess(Building& tunnel);
