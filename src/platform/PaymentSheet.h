#pragma once

#include <functional>

#include "records/AppStore.h"

// The window in which an app store asks the player to pay. This stand-in tells them that it takes no money. The file store.json
// in the player's data folder can answer instead of the player: {"pays": true}.
void AskToPay(const AppStore::Article& article, std::function<void(bool pays)> answer);
bool IsAskedToPay();  // meanwhile key presses are meant for it, not for the game
