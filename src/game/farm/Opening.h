#pragma once

class Game;

// The farm stands: what features do on it begins, and once the map is filled they show their news.
void OpenFarm(Game& game);
