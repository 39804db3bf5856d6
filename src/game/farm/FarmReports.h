#pragma once

class Game;

// Tells the makers how the player gets on: that the farm opened, each level and how long it took, what is earned and spent.
void ReportFarm(Game& game);
