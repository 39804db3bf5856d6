#pragma once

#include "rules/Inventory.h"

// Hangs the windows of barn and silo in where the ground floor asks for them. Once a run.
void StartBuildings();

// Tells that something finds no room, and leads to more.
void OpenStorageIsFull(StorageType storage);
