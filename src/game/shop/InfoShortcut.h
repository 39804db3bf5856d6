#pragma once

// The number on the shop button: kinds that the player may build now, or "!" for new flags and decorations.
void UpdateInfoShortcut();
