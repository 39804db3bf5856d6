#pragma once

#include "rules/Inventory.h"

// Sets the hook that opens the window for a full barn or silo. Called once, when the game starts.
void StartBuildings();

// Opens the window that says that the storage is full and offers ways to get room.
void OpenStorageIsFull(StorageType storage);
