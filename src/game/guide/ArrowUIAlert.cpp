#include "game/guide/ArrowUIAlert.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Pointer.h"
#include "game/ui/Placement.h"
#include "game/ui/WindowSystem.h"

namespace {

constexpr float kInto = 9;  // how far the tip reaches into its target, so that a tap on the tip hits the target
constexpr float kTurns[] = {-90, 90, 0, 180};  // by ArrowSide; without a turn the arrow points down

bool IsBelow(const Object* object, const Object& above) {
    while (object && object != &above) object = object->Parent();
    return object;
}

Vec2 InReach(Vec2 point, const Rect& field) {
    return {std::clamp(point.x, field.x, field.x + field.w), std::clamp(point.y, field.y, field.y + field.h)};
}

constexpr Vec2 kWays[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};  // by ArrowSide

Vec2 EdgeOf(const Rect& target, ArrowSide side) { return target.Center() + Vec2{target.w, target.h} * kWays[int(side)] * 0.5f; }

// The area that the arrow covers on that side during its animation.
Rect PlaceOfArrow(const Rect& target, ArrowSide side) {
    constexpr float kTip = 0, kEnd = 62, kHalf = 28;
    const float unit = float(Screen::Height()) / Canvas::kReference.y;
    const Vec2 way = kWays[int(side)], across{std::abs(way.y), std::abs(way.x)}, edge = EdgeOf(target, side);
    const Vec2 one = edge + (way * kTip - across * kHalf) * unit, other = edge + (way * kEnd + across * kHalf) * unit;
    return {std::min(one.x, other.x), std::min(one.y, other.y), std::abs(other.x - one.x), std::abs(other.y - one.y)};
}

bool HasWords(const Object& object) {
    const Label* label = object.Get<Label>();
    return object.ActiveSelf() && ((label && !label->Text().empty()) ||
                                   std::ranges::any_of(object.Children(), [](const Object* child) { return HasWords(*child); }));
}

constexpr int kEmpty = 1, kWords = 2, kFull = 3;

// Rates how much text, icons and buttons the object and its children show at that place. Text counts more than an empty button.
int MattersAt(const Rect& place, const Object& object, const Object& target) {
    if (!object.ActiveSelf() || &object == &target) return 0;
    const Label* label = object.Get<Label>();
    const Image* image = object.Get<Image>();
    int sum = (label && !label->Text().empty()) || (image && image->Sprite() && image->Sprite().Id().starts_with("icons/"))
                  ? kWords
                  : 0;
    if (object.Get<Button>() && !IsBelow(&target, object)) sum = std::max(sum, HasWords(object) ? kFull : kEmpty);
    if (!object.Rect->OnScreen().Touches(place)) sum = 0;
    for (const Object* child : object.Children()) sum += MattersAt(place, *child, target);
    return sum;
}

// Returns the wanted side, unless the arrow would leave the screen there or cover more than on another side.
ArrowSide SideWithRoom(const Object& target, const Rect& at, ArrowSide wanted) {
    const Rect screen{0, 0, float(Screen::Width()), float(Screen::Height())};
    const Object* canvas = &target;
    while (canvas->Parent()) canvas = canvas->Parent();
    const Rect hint = KeptClear();
    ArrowSide best = wanted;
    int least = std::numeric_limits<int>::max();
    for (const ArrowSide side : {wanted, ArrowSide::BOTTOM, ArrowSide::RIGHT, ArrowSide::LEFT, ArrowSide::TOP}) {
        const Rect place = PlaceOfArrow(at, side);
        if (!screen.Contains({place.x, place.y}) || !screen.Contains({place.Right(), place.Top()})) continue;
        const int matters = MattersAt(place, *canvas, target) + (hint.w > 0 && hint.Touches(place) ? kWords : 0);
        if (matters < least) least = matters, best = side;
    }
    return best;
}

// True if the target is in a window or panel that has faded out.
bool IsFaded(const Object& target) {
    for (const Object* object = &target; object; object = object->Parent())
        if (object->Rect && object->Rect->Parts.group && object->Rect->Parts.group->Alpha <= 0.05f) return true;
    return false;
}

}  // namespace

ArrowUIAlert& ArrowUIAlert::Make() {
    Object& canvas = Canvas::Make("GuideArrow", CanvasOrder::kPanelsTop - 1).Host();
    Object& place = RectTransform::Make("arrow_ui_alert", &canvas).Host();
    place.Rect->SetSize({0, 0});
    ArrowUIAlert& arrow = canvas.Add<ArrowUIAlert>();
    Object& content = RectTransform::Make("content", &place).Host();
    constexpr float kSize = 84, kRest = 52;
    Image& image = content.Add<Image>();
    image.SetSprite("ui/arrow_down");
    content.Rect->SetSize({kSize, kSize});
    content.Rect->SetPivot({0.5f, (kRest + kInto) / kSize + image.Sprite().Front().y / image.Sprite().Size().y});
    image.KeepAspect = true;
    image.RaycastTarget = false;
    arrow._content = content;

    constexpr float kSeconds = 0.55f;
    content.SetPosition({0, kRest});
    content.SetScale(Vec2{1.28f, 1});
    MoveYTo(content, 66, kSeconds).SetLoops(-1, LoopType::Yoyo);
    ScaleTo(content, {0.9f, 1.28f}, kSeconds).SetLoops(-1, LoopType::Yoyo);
    place.SetActive(false);
    return arrow;
}

void ArrowUIAlert::Init(Object* target, ArrowSide side, bool above) {
    _above = above;
    _target = target;
    _side = side;
    _placed = {};
    Place();
}

bool ArrowUIAlert::IsShown() const { return _content && _content->Active(); }

Vec2 ArrowUIAlert::Tip() const { return _content->Parent()->ToWorld()(Vec2{0, -kInto}); }

void ArrowUIAlert::LateUpdate() {
    if (_target || IsShown()) Place();
}

void ArrowUIAlert::Place() {
    Object& arrow = *_content->Parent();
    const Object* target = _target.Get();
    if (!target || !target->Active() || IsFaded(*target)) return arrow.SetActive(false);

    UpdateLayouts();  // the target may have moved in this frame
    const Rect all = target->Rect->OnScreen();
    Vec2 middle = all.Center();
    ArrowSide side = _side;
    bool away = false;
    for (const Object* object = target->Parent(); object; object = object->Parent()) {
        if (!object->Rect || !object->Rect->Parts.mask) continue;
        const Rect seen = object->Rect->OnScreen();
        if (seen.Contains(middle)) continue;
        away = true;  // scrolled out of sight: the arrow stands at the list's edge and points on
        const Vec2 edge = InReach(middle, seen);
        side = middle.x < edge.x   ? ArrowSide::RIGHT
               : middle.x > edge.x ? ArrowSide::LEFT
               : middle.y < edge.y ? ArrowSide::TOP
                                   : ArrowSide::BOTTOM;
        middle = edge;
    }
    const Object* top = away || _above ? nullptr : EventSystem::TopAt(middle);
    if (top && !IsBelow(top, *target) && !IsBelow(target, *top)) return arrow.SetActive(false);
    if (!away) {
        constexpr double kOften = 0.4;  // seconds between two searches for the best side, as other widgets may appear there
        if (all != std::exchange(_placed, all) || Time::Now() - _lookedAt > kOften) {
            _roomySide = SideWithRoom(*target, all, side);
            _lookedAt = Time::Now();
        }
        side = _roomySide;
        middle = EdgeOf(all, side);
    }
    arrow.SetTurn(kTurns[int(side)]);
    arrow.SetWorldPosition(middle);
    arrow.SetActive(true);
}
