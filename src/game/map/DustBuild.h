#pragma once

#include "base/Vector.h"

// The cloud of dust, and its sound, where a building is put down.
namespace DustBuild {
void Puff(Vec3 place, int cells);  // `cells`: the longer side of its footprint
}
