#include "game/map/Windows.h"

#include "engine/Input.h"
#include "engine/ui/Pointer.h"

bool Windows::IsDialogOpen() { return false; }
void Windows::CloseAll() {}
void Windows::ClosePanels() {}
bool Windows::IsPointerOver() { return EventSystem::IsOverInterface(Input::MousePosition()); }
