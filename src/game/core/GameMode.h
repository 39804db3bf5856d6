#pragma once

#include <functional>

#include "base/Signal.h"

// What the player's touches on the farm mean.
enum class GameMode : int { Normal = 0, BuildingMove, FastBuildingMove, UseTool, ConstructionBuilding };

// The mode of the farm scene, whose controller sets OnFarm while it is there.
struct GameModes {
    static inline bool OnFarm = false;
    static inline GameMode Current = GameMode::Normal;
    static inline Signal<> Changed;           // the dialog queue looks again

    static void Set(GameMode mode) {
        Current = mode;
        Changed();
    }
    static inline std::function<void()> HideSelector;   // the mark around a selected building
    static inline std::function<void()> HideActions;    // the cells of the action panel
    static void SetNormal() { Set(GameMode::Normal); }
};
