#pragma once

#include "engine/draw/Picture.h"

// What stands on the map as a card shows it: in the middle of its picture, with a short soft shadow where it touches the ground
// instead of the long one that the sun casts over the grass.
Picture ShopPicture(const Picture& onMap);
