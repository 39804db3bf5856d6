#pragma once

#include <string_view>

#include "game/core/Callback.h"

// A guest signs in to the store: asks him with the given text, and on yes the game starts anew and signs him in. His farm goes
// with him, or he chooses when the account has one of its own. `confirmed` tells that he asked for it himself.
void StartReloginGP(std::string_view question, bool confirmed);

// Whether the player connects his farm with the network where his friends are.
void AskFBAuth(Callback<bool> answer);
