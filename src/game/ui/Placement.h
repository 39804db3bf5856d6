#pragma once

#include "base/Vector.h"
#include "engine/Names.h"

// Puts a tooltip, whose layout is up to date, beside a cell so that it stays on the screen: above it if that fits, else to the
// left, below, to the right; not over the title and the tabs of its window, if it can be helped. Where nothing fits it takes the
// last place, which some tooltips don't have.
void PlaceBeside(RectTransform& tooltip, const RectTransform& cell, bool seventhTry = true);

// What hangs from the upper edge to be read all the time. Whatever is placed here leaves it free.
void KeepClearOf(const RectTransform& sign);
// What has to be free of it now, in screen pixels; empty while it doesn't show.
Rect KeptClear();

// Puts its pivot on the point of the screen, or as near as it can so that all of it stays on the screen. Returns where it would
// lie on a screen without edges.
Rect PlaceAt(RectTransform& rect, Vec2 screenPoint, float moreOnTheRight = 0);
