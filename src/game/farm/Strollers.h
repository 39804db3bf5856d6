#pragma once

class MapGrid;

// Lets the farm's residents walk near their homes, where nothing hides them. They block nothing: tools and fingers pass through
// them, and they move elsewhere when something is built on their cell.
void LetPeopleStroll(MapGrid& map);
