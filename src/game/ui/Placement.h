#pragma once

#include "base/Vector.h"
#include "engine/Names.h"

enum class LastPlace { AboveRight, BelowRight };

// Puts a tooltip beside a cell, where all of it fits on the screen: above the cell if possible, else to its left, below or to
// its right. If it can, it leaves the window's title and tabs free. A tooltip that fits nowhere goes to `last`. Its layout has
// to be up to date.
void PlaceBeside(RectTransform& tooltip, const RectTransform& cell, LastPlace last = LastPlace::AboveRight);

// Sets the sign at the upper edge that has to stay readable. The functions of this file put nothing over it.
void KeepClearOf(const RectTransform& sign);
// That sign's area in screen pixels; empty while it is hidden.
Rect KeptClear();

// Puts the pivot of `rect` on this point of the screen, or as near to it as possible with all of `rect` on the screen. Returns
// the area that it would have on a screen without edges.
Rect PlaceAt(RectTransform& rect, Vec2 screenPoint, float moreOnTheRight = 0);
