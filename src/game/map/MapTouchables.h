#pragma once

class MapGrid;

// Lets scripts and tests touch single buildings and cells by name: "field#123", "cell 10,5". What is on the screen can be
// touched by its kind anyway: "barn".
void ProvideMapTouchables(MapGrid& map);
