#include "game/ui/Placement.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Screen.h"
#include "engine/ui/Layout.h"

void PlaceBeside(RectTransform& tooltip, const RectTransform& cell) {
    UpdateLayout(tooltip.Host());
    Rect at = cell.OnScreen();
    Vec2 middle = cell.Host().WorldPosition().xy();
    struct Try {
        Vec2 pivot, spot;
    };
    const Try tries[] = {
        {{0.5f, 0}, {middle.x, at.Top()}},  {{1, 0.5f}, {at.x, middle.y}},       {{1, 1}, {at.x, at.y}},          {{0.5f, 1}, {middle.x, at.y}},
        {{0, 0.5f}, {at.Right(), middle.y}}, {{0, 1}, {at.Right(), at.y}},       {{0, 0}, {at.Right(), at.Top()}},
    };
    for (const Try& one : tries) {
        tooltip.Set(one.pivot, one.pivot, one.pivot, {0, 0}, tooltip.Size());
        tooltip.Host().SetWorldPosition(one.spot);
        Rect now = tooltip.OnScreen();
        if (now.x >= 0 && now.y >= 0 && now.Right() <= float(Screen::Width()) && now.Top() <= float(Screen::Height())) return;
    }
}

void PlaceAt(RectTransform& rect, Vec2 screenPoint) {
    const Vec2 place = rect.Host().WorldPosition().xy();
    const Rect now = rect.OnScreen();
    const Vec2 left = place - Vec2{now.x, now.y}, right = Vec2{now.Right(), now.Top()} - place;
    const auto within = [](float at, float before, float after, float length) {
        return before + after > length ? at : std::clamp(at, before, length - after);
    };
    rect.Host().SetWorldPosition(Vec2{std::round(within(screenPoint.x, left.x, right.x, float(Screen::Width()))),
                                      std::round(within(screenPoint.y, left.y, right.y, float(Screen::Height())))});
}
