#pragma once

class MapGrid;

// Those who live on the farm walk about near their homes, where nothing hides them. They are in nobody's way: tools and fingers
// pass through them, and whoever is built over turns up elsewhere.
void LetPeopleStroll(MapGrid& map);
