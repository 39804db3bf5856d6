#include "game/ui/Placement.h"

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
