#pragma once

// What a touch on the farm means now.
enum class GameMode : int {
    Normal = 0,
    BuildingMove,          // buildings are picked up by a tap
    FastBuildingMove,      // after a long press, a building follows the finger
    UseTool,               // a tool or a seed is dragged over the map
    ConstructionBuilding,  // a new building waits on the cursor
};
