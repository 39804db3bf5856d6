#pragma once

#include <string>
#include <vector>

#include "game/core/Callback.h"

// Sets the hooks that open the windows of production. Once a run.
void StartProduction();

// Asks before the last seeds of these crops are spent.
void OpenWarning(const std::vector<std::string>& crops, Callback<bool> answered);
