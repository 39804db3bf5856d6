#pragma once

#include "engine/draw/Picture.h"

// Makes the picture of an object on the map into one for the cards in windows: centred, with a short soft shadow on the ground
// instead of the long one that the sun casts over the grass.
Picture ShopPicture(const Picture& onMap);
