#pragma once

// What the map needs of the windows.
namespace Windows {

bool IsDialogOpen();  // those that only tell something don't count
void CloseAll();      // dialogs and panels, without their sounds and movements
void ClosePanels();
bool IsAnyOpen();      // a dialog or a panel: the player has turned to it, and nothing that comes late opens over it
bool IsPointerOver();  // the touch belongs to the interface

}  // namespace Windows
