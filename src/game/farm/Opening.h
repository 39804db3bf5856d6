#pragma once

class Game;

// Starts what the features do on the farm. When the map has been built, lets them open their windows.
void OpenFarm(Game& game);
