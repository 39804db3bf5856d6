#pragma once

#include "rules/Inventory.h"

// Sets the hooks that open the windows of barn and silo. Once a run.
void StartBuildings();

// Tells that something finds no room, and leads to more.
void OpenStorageIsFull(StorageType storage);
