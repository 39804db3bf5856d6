#pragma once

#include <string_view>

#include "engine/Names.h"

class BaseWindow;

// What there is to press on the screen, as the guide finds it. All are null when there is none.
namespace GuidePresses {

inline constexpr std::string_view kRepair = "DialogRepair";  // where the player sees what a repair takes

// "DialogShop/mill/BuyButton"; without a window it is of the main screen. Only what can be seen.
Object* FindShown(std::string_view path);
const BaseWindow* TopWindow();

// The first cell of the window that shows too little of something: a tap on it leads to where that is made.
Object* LackingCell(const Object& window);
// Where something is missing, the way out leads there. Nobody is led away from what is there for him, nor from a building that
// he can finish; but a repair is dear, and may wait.
Object* WayOutOf(const Object& window);

}  // namespace GuidePresses
