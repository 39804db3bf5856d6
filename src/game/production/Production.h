#pragma once

#include <string>
#include <vector>

#include "game/core/Callback.h"

// Sets the hooks that open the windows of production. Called once per run.
void StartProduction();

// Asks the player whether to spend the last seeds of these crops.
void OpenWarning(const std::vector<std::string>& crops, Callback<bool> answered);
