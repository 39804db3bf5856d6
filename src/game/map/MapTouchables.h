#pragma once

class MapGrid;

// What is on the screen can be touched by its kind: "barn". This adds single buildings and cells: "field#123", "cell 10,5".
void ProvideMapTouchables(MapGrid& map);
