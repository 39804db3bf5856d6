#pragma once

// The scene between the player's farm and a friend's. It shows a loading bar, and sets which of the farms is on the screen.
void BuildTransit();
