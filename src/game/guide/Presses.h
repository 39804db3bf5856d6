#pragma once

#include <string_view>

#include "game/guide/ArrowUIAlert.h"

class BaseWindow;
class Building;
struct GuidePart;

// Finds the widget that the guide's arrow has to point at. Widgets are null if there is none.
namespace GuidePresses {

struct Press {
    Object* Widget = nullptr;
    ArrowSide Side = ArrowSide::TOP;  // the side of the widget on which the arrow stands
};
// The widget to press next for this part; `place` is GuidePart::Place(). For a purchase it leads through the shop.
Press NextPress(const GuidePart& part, const Building* place);
// The widget that leads out of the top window, or out of arranging the farm. In a window that is a cell with missing goods (a
// tap leads to where they are made), a reward that can be taken, or a building that can be finished; otherwise the close
// button. DialogRepair is closed rather than paid: repairs are expensive and can wait. Null for windows that opened by
// themselves.
Object* WayOut();

const BaseWindow* TopWindow();
bool Collides(std::string_view kind);   // the player is placing such a building, and something is in its way
bool IsInPanel(const Building* place);  // the action panel shows the tools of this building or of a similar one

}  // namespace GuidePresses
