#pragma once

class Game;

// Twice a second, adds what appears on the farm by itself: grass, the player's gift box, and nectar in the hives.
void LetThingsGrow(Game& game);
