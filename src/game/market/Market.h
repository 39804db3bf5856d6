#pragma once

// Sets the callback by which other code opens a player's stall. Call it once.
void StartMarket();
