#pragma once

// Sets the hook that opens the window for buying land. Called once, when the game starts.
void StartLand();
