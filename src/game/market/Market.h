#pragma once

// Sets the hook that leads to a player's stall. Once a run.
void StartMarket();
