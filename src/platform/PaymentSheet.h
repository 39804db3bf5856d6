#pragma once

#include <functional>

#include "records/AppStore.h"

// What an app store shows before it takes money. The stand-in says that it takes none. A file store.json among the player's files
// answers in his place: {"pays": true}.
void AskToPay(const AppStore::Article& article, std::function<void(bool pays)> answer);
bool IsAskedToPay();  // then nothing below hears a key
