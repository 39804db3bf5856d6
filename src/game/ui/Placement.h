#pragma once

#include "base/Vector.h"

class RectTransform;

// Puts a tooltip beside a cell so that it stays on the screen: above it if that fits, else to the left, below, to the right.
void PlaceBeside(RectTransform& tooltip, const RectTransform& cell);

// Puts its pivot on the point of the screen, or as near as it can so that all of it stays on the screen.
void PlaceAt(RectTransform& rect, Vec2 screenPoint);
