#pragma once

class RectTransform;

// Puts a tooltip beside a cell so that it stays on the screen: above it if that fits, else to the left, below, to the right.
void PlaceBeside(RectTransform& tooltip, const RectTransform& cell);
