#pragma once

class Game;

// Adds what appears on the farm by itself: grass, the player's present, honey. Looks twice a second.
void LetThingsGrow(Game& game);
