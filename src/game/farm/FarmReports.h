#pragma once

class Game;

// Reports to the statistics when the farm opens and how long each level took. Counts what the player earns and spends.
void ReportFarm(Game& game);
