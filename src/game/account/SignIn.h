#pragma once

#include <string_view>

#include "game/core/Callback.h"

// Asks a guest whether to sign in to the store; `question` is a text key. On yes the game restarts and signs in. The farm then
// belongs to the account, or the player chooses if the account already has one. `confirmed`: the player started this from the
// options; nothing depends on it.
void StartReloginGP(std::string_view question, bool confirmed);

// Asks whether to connect the farm with the social network.
void AskFBAuth(Callback<bool> answer);
