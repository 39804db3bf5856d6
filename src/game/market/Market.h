#pragma once

// Hangs the way to a player's stall in where other features ask for it. Once a run.
void StartMarket();
