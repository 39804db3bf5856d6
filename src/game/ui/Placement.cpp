#include "game/ui/Placement.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"
#include "game/ui/Dialog.h"

namespace {

// Returns the area of the cell, or that of its whole row if the row is short: then a tooltip leaves its neighbours visible.
Rect RowOf(const RectTransform& cell) {
    const Rect at = cell.OnScreen();
    const Object* parent = cell.Host().Parent();
    if (!parent || !parent->Rect) return at;
    const Rect row = parent->Rect->OnScreen();
    return row.h < at.h * 1.6f && row.w < float(Screen::Width()) / 2 ? row : at;
}

// Returns the lower edge of the title and tabs above the cell, which a tooltip should not cover.
float CeilingOf(const RectTransform& cell) {
    float ceiling = float(Screen::Height());
    const Dialog* dialog = cell.Host().GetInParents<Dialog>();
    if (!dialog) return ceiling;
    const auto keep = [&](const Object& object) {
        const Rect at = object.Rect->OnScreen();
        if (at.y >= cell.OnScreen().Center().y) ceiling = std::min(ceiling, at.y);
    };
    if (const Object* title = dialog->Host().Find("TitleBoard")) keep(*title);
    for (const Tabs* tabs : dialog->Host().AllInChildren<Tabs>()) keep(tabs->Host());
    return ceiling;
}

Ref<Object> clear;

}  // namespace

void KeepClearOf(const RectTransform& sign) { clear = sign.Host(); }

Rect KeptClear() {
    const CanvasGroup* group = clear ? clear->Rect->Parts.group : nullptr;
    return clear && clear->Active() && (!group || group->Alpha > 0) ? clear->Rect->OnScreen() : Rect();
}

void PlaceBeside(RectTransform& tooltip, const RectTransform& cell, LastPlace lastPlace) {
    const Rect at = cell.OnScreen(), row = RowOf(cell);
    const Vec2 middle = cell.Host().WorldPosition().xy();
    const Vec2 scale =
        tooltip.Host().Parent() ? Vec2{tooltip.Host().Parent()->ToWorld().a, tooltip.Host().Parent()->ToWorld().d} : Vec2{1, 1};
    const Vec2 size = tooltip.Size() * scale;
    struct Try {
        Vec2 pivot, spot;  // this point of the tooltip goes to this spot
    };
    const Try tries[] = {
        {{0.5f, 0}, {middle.x, at.Top()}}, {{1, 0.5f}, {row.x, middle.y}},       {{1, 1}, {middle.x, at.y}},
        {{0.5f, 1}, {middle.x, at.y}},     {{0, 0.5f}, {row.Right(), middle.y}}, {{0, 1}, {at.Right(), at.y}},
        {{0, 0}, {at.Right(), at.Top()}},
    };
    const int last = lastPlace == LastPlace::AboveRight ? 6 : 5;
    const Rect sign = KeptClear();
    const auto firstBelow = [&](float ceiling) {
        int one = 0;
        for (; one < last; ++one) {
            const Vec2 corner = tries[one].spot - tries[one].pivot * size, other = corner + size;
            if (sign.w > 0 && sign.Touches({corner.x, corner.y, size.x, size.y})) continue;
            if (corner.x >= 0 && corner.y >= 0 && other.x <= float(Screen::Width()) && other.y <= ceiling) break;
        }
        return one;
    };
    int one = firstBelow(CeilingOf(cell));
    if (one == last) one = firstBelow(float(Screen::Height()));
    const Vec2 pivot = tries[one].pivot;
    tooltip.Set(pivot, pivot, pivot, {0, 0}, tooltip.Size());
    tooltip.Host().SetWorldPosition(tries[one].spot);
}

Rect PlaceAt(RectTransform& rect, Vec2 screenPoint, float moreOnTheRight) {
    const Vec2 place = rect.Host().WorldPosition().xy();
    Rect now = rect.OnScreen();
    now.w += moreOnTheRight;
    const Vec2 left = place - Vec2{now.x, now.y}, right = Vec2{now.Right(), now.Top()} - place;
    const auto within = [](float at, float before, float after, float length) {
        return before + after > length ? at : std::clamp(at, before, length - after);
    };
    const float x = within(screenPoint.x, left.x, right.x, float(Screen::Width()));
    const Rect sign = KeptClear();
    const bool below = sign.w > 0 && x - left.x < sign.Right() && x + right.x > sign.x;
    const float y = within(screenPoint.y, left.y, right.y, below ? sign.y : float(Screen::Height()));
    rect.Host().SetWorldPosition(Vec2{std::round(x), std::round(y)});
    return {screenPoint.x - left.x, screenPoint.y - left.y, now.w, now.h};
}
