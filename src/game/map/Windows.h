#pragma once

// The map's access to windows.
namespace Windows {

bool IsDialogOpen();  // notices don't count
void CloseAll();      // dialogs and panels, silently and without animation
void ClosePanels();
bool IsAnyOpen();      // a dialog or a panel: then a late answer of the server opens nothing over it
bool IsPointerOver();  // over the interface, so the touch is not for the map

}  // namespace Windows
