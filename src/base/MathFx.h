#pragma once

#include <algorithm>
#include <cmath>

#include "base/Vector.h"

namespace MathFx {

// From start to end, slowly at first; the value runs from 0 to 1.
inline Vec3 Coserp(Vec3 start, Vec3 end, float value) {
    const float share = std::clamp(1 - std::cos(value * 1.57079633f), 0.f, 1.f);
    return start + (end - start) * share;
}

}  // namespace MathFx
