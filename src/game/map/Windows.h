#pragma once

// The map's access to windows.
namespace Windows {

bool IsDialogOpen();  // notices don't count
void CloseAll();      // dialogs and panels, silently and without animation
void ClosePanels();
bool IsAnyOpen();  // a dialog or a panel
// Whether a late reply of the server may still open a window: nothing is open, and the player isn't placing or moving buildings
// or using a tool.
bool MayOpenLate();
bool IsPointerOver();  // over the interface, so the touch is not for the map

}  // namespace Windows
