#pragma once

class Game;

// What appears on the farm by itself, twice a second: grass, the present, honey.
void LetThingsGrow(Game& game);
