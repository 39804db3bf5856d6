#pragma once

#include <string_view>

#include "game/guide/ArrowUIAlert.h"

class BaseWindow;
class Building;
struct GuidePart;

// What there is to press on the screen, as the guide finds it. All are null when there is none.
namespace GuidePresses {

struct Press {
    Object* Widget = nullptr;
    ArrowSide Side = ArrowSide::TOP;  // of it the arrow stands there
};
// What comes next in the part, whose place this is. Whatever is bought, the way through the shop is the same.
Press NextPress(const GuidePart& part, const Building* place);
// Of the window on top, or of arranging the farm. Where something is missing, the way out leads there. Nobody is led away from
// what is there for him, nor from what came by itself or from a building that he can finish; but a repair is dear, and may wait.
Object* WayOut();

const BaseWindow* TopWindow();
bool Collides(std::string_view kind);   // with something: one that the player is about to build
bool IsInPanel(const Building* place);  // the player looks at its tools, or at those of one like it

}  // namespace GuidePresses
