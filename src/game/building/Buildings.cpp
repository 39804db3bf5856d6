#include "game/building/Buildings.h"

#include "game/core/Inventory.h"
#include "game/map/GameUI.h"
#include "game/map/MainGUI.h"

void StartBuildings() {
    Inventory::Windows::StorageIsFull = [](StorageType storage) {
        if (GameUI* screen = GameUI::Here(); screen && screen->MainGUI)
            storage == StorageType::Barn ? screen->MainGUI->BarnShow() : screen->MainGUI->SiloShow();
        OpenStorageIsFull(storage);
    };
}
