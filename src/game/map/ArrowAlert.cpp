#include "game/map/ArrowAlert.h"

#include <algorithm>
#include <utility>

#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Collider.h"
#include "engine/draw/Renderer.h"
#include "engine/ui/Pointer.h"
#include "game/core/Global.h"
#include "game/core/TutorialBase.h"
#include "game/map/AlertItem.h"
#include "game/map/BubbleParts.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/GameUI.h"
#include "game/map/UiIndicator.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/Placement.h"

namespace {

constexpr float kBounce = 0.25f;

// True when a tap at that place reaches the building: neither the interface nor another building lies over it.
bool IsTouched(const BuildingView& view, Vec2 at) {
    const auto below = Collider::NearestAt(at);
    const Camera* camera = Camera::Main();
    return !below.empty() && below.front()->GetInParents<BuildingView>() == &view &&
           !(camera && EventSystem::IsOverInterface(camera->ToScreen(at)));
}

// Whether a tap on the bouncing arrow reaches the building: 0 at any moment, 1 only in the middle of a bounce, kNever not at all.
constexpr int kNever = 2;
int MissesAt(const BuildingView& view, Vec2 at) {
    const Vec2 around{0, kBounce + 0.1f};
    return !IsTouched(view, at) ? kNever : !IsTouched(view, at + around) || !IsTouched(view, at - around);
}

// The point of the building nearest to `point` where taps miss least (MissesAt).
Vec2 NearestTouch(const BuildingView& view, Vec2 point) {
    constexpr float kStep = 0.25f, kWorse = 100;
    const auto* shape = view.Get<PolygonCollider>();
    const Rect box = shape ? shape->WorldBox() : Rect();
    Vec2 nearest = point;
    float least = 3 * kWorse;
    for (int row = int((box.y - point.y) / kStep); point.y + float(row) * kStep < box.Top(); ++row)
        for (int column = int((box.x - point.x) / kStep); point.x + float(column) * kStep < box.Right(); ++column) {
            const Vec2 way = Vec2{float(column), float(row)} * kStep, at = point + way;
            if (way.Length() >= least || !shape->Contains(at)) continue;
            const float away = way.Length() + float(MissesAt(view, at)) * kWorse;
            if (away < least) least = away, nearest = at;
        }
    return nearest;
}

// True when an arrow of that height (in pixels) above `place` does not touch the guide's request at the upper edge of the
// screen.
bool HasRoomAbove(Vec2 place, float height) {
    constexpr float kHighest = 1.3f;  // the arrow is stretched by this while it bounces
    const Rect sign = KeptClear();
    if (height <= 0 || sign.w <= 0) return true;
    const Vec2 tip = Camera::Main()->ToScreen(place);
    return !sign.Touches({tip.x - height / 2, tip.y, height, height * kHighest});
}

}  // namespace

ArrowAlert& ArrowAlert::Make(Object* parent, const BuildingView& view) {
    Object& object = Object::Make("arrow_alert", parent);
    ArrowAlert& arrow = object.Add<ArrowAlert>();
    arrow._content = Object::Make("content", &object);
    arrow._picture = BubbleParts::Sprite(*arrow._content, "ui/arrow_down", {}, 1, 3);
    arrow._view = view;
    arrow.OnEnable();
    arrow.Place();
    return arrow;
}

void ArrowAlert::PointFromEdge(Building& building, bool shown) { GameUI::ShowUiIndicator(_indicator, building, shown, &Host()); }

void ArrowAlert::Place() {
    if (!_view) return;
    const BuildingView& view = *_view;
    // The tip is kBubble above the middle of a bubble, or kInto inside the building's picture, whose edges are often transparent.
    constexpr float kBubble = 20 / kSpritePixels, kInto = 0.5f;
    constexpr float kCalm = 0.5f;  // the scale on a bubble, which is small
    const float height = Fit();
    const AlertItem* item = view.Host().GetInChildren<AlertItem>(false);
    const Ref<Object> bubble = item ? &item->Host() : nullptr;
    // A field's height changes with its crops.
    const float high = view.Kind() == "field" ? view.CenterObject.y : view.CenterTopObject.y - kInto;
    const Vec2 place = view.Host().WorldPosition().xy() + Vec2{view.CenterObject.x, 0};
    Vec2 wanted = bubble ? bubble->WorldPosition().xy() + Vec2{0, kBubble} : place + Vec2{0, high};
    const bool below = !HasRoomAbove(wanted, height);
    if (below) wanted = place + Vec2{0, view.CenterBottomObject.y + kInto};
    const bool onBubble = bubble && !below && IsTouched(view, wanted);
    const Spot spot{bubble, below, onBubble};
    // While no tap reaches the building, looks for a place again and again: the window that covers it may close.
    constexpr double kPause = 0.25;
    const bool looksAgain = _misses == kNever && Time::Now() >= _placedAt + kPause;
    if (std::exchange(_spot, spot) == spot && !looksAgain && MissesAt(view, Host().WorldPosition().xy()) == _misses) return;
    _placedAt = Time::Now();
    Host().SetWorldPosition(onBubble ? wanted : NearestTouch(view, wanted));
    Host().SetTurn(below ? 180 : 0);
    Host().SetScale(onBubble ? kCalm : 1);
    _misses = MissesAt(view, Host().WorldPosition().xy());
}

void ArrowAlert::Lead() {
    _leading = this;
    if (UiIndicator* sign = _indicator ? _indicator->Get<UiIndicator>() : nullptr) sign->Hop();
}

void ArrowAlert::OnEnable() {
    if (!_content) return;
    constexpr float kSeconds = 0.55f;
    _content->SetPosition({});
    _content->SetScale(Vec2{1.2f, 1});
    MoveYTo(*_content, kBounce, kSeconds).SetLoops(-1, LoopType::Yoyo).AtHalfRate();
    ScaleTo(*_content, {0.8f, 1.3f}, kSeconds).SetLoops(-1, LoopType::Yoyo).AtHalfRate();
}

// Keeps the arrow large enough when the camera is far away. Returns its height in screen pixels.
float ArrowAlert::Fit() {
    constexpr float kScale = 1.3f, kReadable = 62;  // pixels on the screen
    if (!Camera::Main() || !_picture) return 0;
    const float shown = CoordUtils::WorldSizeToScreen(_picture->Shown().Size().y * kScale / kSpritePixels);
    if (shown <= 0) return 0;
    const float larger = std::max(1.f, kReadable / shown), scale = kScale * larger / Host().Scale().x;
    if (_picture->Host().Scale().x != scale) _picture->Host().SetScale(scale);
    return shown * larger;
}

void ArrowAlert::LateUpdate() {
    Place();
    const Ref<TutorialBase> tutorial = Global::Instance()->Tutorial;
    const bool another = _leading && _leading != this && _leading->Host().Active();
    const float alpha = another || DialogSystem::IsTalking() || (tutorial && tutorial->IsShowedArrowUI()) ? 0 : 1;
    if (_picture && _picture->Tint().a != alpha) _picture->SetTint({1, 1, 1, alpha});
}

void ArrowAlert::OnDestroy() {
    if (_indicator) _indicator->Destroy();
}

void ArrowAlert::OnDisable() {
    if (_content) Tweens::Kill(*_content);
}
