#pragma once

// Makes the game's scenes known and enters the first. The program is open by then, its options are read (Options::Current) and
// LocalServer knows how to start a server.
void StartGame();
