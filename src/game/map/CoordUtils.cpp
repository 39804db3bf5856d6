#include "game/map/CoordUtils.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"

namespace CoordUtils {

namespace {
bool Between(float value, float one, float other, float slack = 0) {
    return value >= std::min(one, other) - slack && value <= std::max(one, other) + slack;
}
}  // namespace

std::optional<Vec2> LineIntersectionPoint(Vec2 start1, Vec2 end1, Vec2 start2, Vec2 end2) {
    const float a1 = end1.y - start1.y, b1 = start1.x - end1.x, c1 = a1 * start1.x + b1 * start1.y;
    const float a2 = end2.y - start2.y, b2 = start2.x - end2.x, c2 = a2 * start2.x + b2 * start2.y;
    const float d = a1 * b2 - b1 * a2;
    if (d == 0) return {};
    return Vec2{(b2 * c1 - b1 * c2) / d, (a1 * c2 - a2 * c1) / d};
}

std::optional<Vec2> SectionIntersectionPoint(Vec2 start1, Vec2 end1, Vec2 start2, Vec2 end2) {
    const auto p = LineIntersectionPoint(start1, end1, start2, end2);
    constexpr float kSlack = 0.1f;
    const bool within = p && Between(p->x, start1.x, end1.x, kSlack) && Between(p->x, start2.x, end2.x, kSlack) &&
                        Between(p->y, start1.y, end1.y, kSlack) && Between(p->y, start2.y, end2.y, kSlack);
    return within ? p : std::nullopt;
}

float CalculateAngle360(Vec2 direction) {
    const float length = direction.Length();
    if (length < 1e-15f) return 0;
    const float angle = std::acos(std::clamp(direction.x / length, -1.0f, 1.0f)) * 57.29578f;
    return direction.y < 0 ? 360 - angle : angle;
}

float WorldSizeToScreen(float length) {
    const Camera* camera = Camera::Main();
    return camera ? length * float(Screen::Height()) / (2 * camera->Size) : 0;
}

}  // namespace CoordUtils
