#pragma once

// Updates the badge on the shop button: the number of kinds that can be built now, or "!" for new flags and decorations.
void UpdateInfoShortcut();
