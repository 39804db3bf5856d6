#pragma once

#include "game/core/Callback.h"

class Building;

// Asks whether the player wants to watch an advert for more strikes, and shows the best that is still hidden.
void ConfirmAdsMine(Callback<bool> answer);
// How long the tunnel's customer is still away, and what it costs not to wait.
void OpenOrderProcess(Building& tunnel);
