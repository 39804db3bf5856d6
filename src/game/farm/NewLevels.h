#pragma once

class Game;

// Opens the window of each level that the player's experience reaches.
void CelebrateNewLevels(Game& game);
