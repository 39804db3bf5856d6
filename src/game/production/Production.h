#pragma once

#include <string>
#include <vector>

#include "game/core/Callback.h"

// Hangs the windows of production in where the ground floor asks for them. Once a run.
void StartProduction();

// Asks before the last seeds of these crops are spent.
void OpenWarning(const std::vector<std::string>& crops, Callback<bool> answered);
