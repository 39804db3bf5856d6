#include "engine/Ease.h"

#include <cmath>

inline namespace Engine {

namespace {
constexpr float kPi = 3.14159265f, kBack = 1.70158f;

// The "in" curve of each family (0: Sine, 1: Quad ...). "Out" is its mirror image, "in-out" joins both at half size.
float In(int family, float t) {
    switch (family) {
        case 0: return 1 - std::cos(t * kPi / 2);
        case 1: return t * t;
        case 2: return t * t * t;
        case 3: return t * t * t * t;
        case 4: return t * t * t * t * t;
        case 5: return t <= 0 ? 0 : std::pow(2.f, 10 * (t - 1));
        case 6: return 1 - std::sqrt(std::fmax(0.f, 1 - t * t));
        case 7: return t * t * ((kBack + 1) * t - kBack);
        case 8: return t <= 0 || t >= 1 ? t : -std::pow(2.f, 10 * (t - 1)) * std::sin((t - 1 - 0.075f) * 2 * kPi / 0.3f);
        default: {
            float s = 1 - t, bounce;
            if (s < 1 / 2.75f)
                bounce = 7.5625f * s * s;
            else if (s < 2 / 2.75f)
                s -= 1.5f / 2.75f, bounce = 7.5625f * s * s + 0.75f;
            else if (s < 2.5f / 2.75f)
                s -= 2.25f / 2.75f, bounce = 7.5625f * s * s + 0.9375f;
            else
                s -= 2.625f / 2.75f, bounce = 7.5625f * s * s + 0.984375f;
            return 1 - bounce;
        }
    }
}
}  // namespace

float Eased(Ease ease, float t) {
    if (ease == Ease::Linear) return t;
    int index = int(ease) - 1, family = index / 3;
    if (ease == Ease::InOutBack) {  // with a larger overshoot, because each half is scaled down to half its size
        float s = kBack * 1.525f, u = t * 2;
        if (u < 1) return (u * u * ((s + 1) * u - s)) / 2;
        u -= 2;
        return (u * u * ((s + 1) * u + s) + 2) / 2;
    }
    switch (index % 3) {
        case 0: return In(family, t);
        case 1: return 1 - In(family, 1 - t);
        default: return t < 0.5f ? In(family, t * 2) / 2 : 1 - In(family, 2 - t * 2) / 2;
    }
}

}  // namespace Engine
