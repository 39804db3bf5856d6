#include <polyclipping/clipper.hpp>

#include "engine/draw/Collider.h"

inline namespace Engine {

Outline JoinPaths(std::span<const Outline> paths) {
    using namespace ClipperLib;
    constexpr float kGrid = 100;
    Paths whole;
    for (const Outline& path : paths) {
        if (path.empty()) continue;
        Path& points = whole.emplace_back();
        for (Vec2 point : path) points.emplace_back(cInt(point.x * kGrid), cInt(point.y * kGrid));
        points.push_back(points.front());
    }
    if (whole.empty()) return {};
    Paths joined{whole.front()};
    Clipper clipper;
    for (std::size_t i = 1; i < whole.size() && !joined.empty(); ++i) {
        clipper.Clear();
        clipper.AddPath(joined.front(), ptSubject, true);
        clipper.AddPath(whole[i], ptClip, true);
        clipper.Execute(ctUnion, joined, pftNonZero, pftNonZero);
    }
    Outline outline;
    if (joined.empty()) return outline;
    for (const IntPoint& point : joined.front()) outline.push_back({float(point.X) / kGrid, float(point.Y) / kGrid});
    return outline;
}

}  // namespace Engine
