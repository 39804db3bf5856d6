#pragma once

// Defines the game's scenes and loads the first one. By then the program has to be open, its options read (Options::Current)
// and LocalServer::Start set.
void StartGame();
