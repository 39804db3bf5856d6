#pragma once

// Defines the game's scenes and loads the first one. Call App::Open, read the options (Options::Current) and set
// LocalServer::Start before.
void StartGame();
