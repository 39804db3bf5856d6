#include "engine/ui/ScrollRect.h"

#include "engine/Time.h"

inline namespace Engine {

namespace {
constexpr float kSlowing = 0.135f;  // share of the speed that is left after a second
constexpr float kSpringSeconds = 0.1f;

// Returns the next position on the way to `to`: a critically damped spring, which gets there quickly and without overshooting.
float Spring(float from, float to, float& speed, float seconds) {
    float omega = 2 / kSpringSeconds, x = omega * seconds, decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    float way = from - to, push = (speed + omega * way) * seconds;
    speed = (speed - omega * push) * decay;
    return to + (way + push) * decay;
}

// How far the content follows a pointer that drags it `beyond` its end: the further, the less.
float Rubber(float beyond, float window) {
    return (1 - 1 / (std::abs(beyond) * 0.55f / window + 1)) * window * (beyond < 0 ? -1.f : 1.f);
}
}  // namespace

void ScrollRect::Read(const Attributes& attributes) {
    std::string way = attributes.Text("way");
    Horizontal = way != "vertical";
    Vertical = way != "horizontal";
}

void ScrollRect::Awake() {
    if (Object* content = Host().Find("Content")) Content = content->Rect;
}

float ScrollRect::GapAfter(int axis, float move) const {
    RectTransform& window = *Window();
    Rect frame = window.Local(), content = Content->Local();
    float low = Along(Content->Host().Position().xy(), axis) + move + (axis ? content.y : content.x),
          size = axis ? content.h : content.w;
    float from = axis ? frame.y : frame.x, length = axis ? frame.h : frame.w;
    if (size < length) {  // a content smaller than its window is aligned by its pivot
        low -= (length - size) * Along(Content->Pivot(), axis);
        size = length;
    }
    if (low > from) return from - low;
    return std::max(0.f, from + length - low - size);
}

void ScrollRect::MoveTo(Vec2 position) {
    Vec2 now = Content->AnchoredPosition();
    if (!Horizontal) position.x = now.x;
    if (!Vertical) position.y = now.y;
    Content->SetAnchoredPosition(position);
}

void ScrollRect::OnBeginDrag(PointerEvent& event) {
    if (!Content || !IsActiveAndEnabled()) return;
    _pointers.push_back(event.Id);
    Grab(event);
}

void ScrollRect::Grab(const PointerEvent& event) {
    _grabsAnew = false;
    _grabbed = Window()->ToLocal(event.Position);
    _contentThen = Content->AnchoredPosition();
}

void ScrollRect::OnDrag(PointerEvent& event) {
    if (!Content || _pointers.empty() || _pointers.back() != event.Id) return;
    if (_grabsAnew) return Grab(event);
    Vec2 position = _contentThen + Window()->ToLocal(event.Position) - _grabbed, move = position - Content->AnchoredPosition();
    for (int axis : {0, 1}) {
        float back = GapAfter(axis, Along(move, axis));
        Along(position, axis) += back;
        if (Elastic && back != 0) Along(position, axis) -= Rubber(back, Along(Window()->Size(), axis));
    }
    MoveTo(position);
}

void ScrollRect::OnEndDrag(PointerEvent& event) {
    _grabsAnew |= !_pointers.empty() && _pointers.back() == event.Id;
    std::erase(_pointers, event.Id);
}

void ScrollRect::OnScroll(PointerEvent& event) {
    if (!Content || !IsActiveAndEnabled()) return;
    Velocity = {};
    Vec2 move = Vertical ? Vec2{0, -event.Scroll * WheelSensitivity} : Vec2{event.Scroll * std::abs(WheelSensitivity), 0};
    for (int axis : {0, 1}) Along(move, axis) += GapAfter(axis, Along(move, axis));
    MoveTo(Content->AnchoredPosition() + move);
}

void ScrollRect::LateUpdate() {
    if (!Content) return;
    float seconds = Time::UnscaledDelta();
    Vec2 position = Content->AnchoredPosition();
    if (!IsDragged() && seconds > 0) {
        Vec2 start = position;
        for (int axis : {0, 1}) {
            float& speed = Along(Velocity, axis);
            float& at = Along(position, axis);
            if (!(axis ? Vertical : Horizontal)) continue;
            float back = GapAfter(axis, 0);
            if (std::abs(back) > 0.01f) {
                if (Elastic) at = Spring(at, at + back, speed, seconds);
                if (!Elastic || (std::abs(speed) < 1 && std::abs(back) < 1)) at = Along(start, axis) + back, speed = 0;
            } else if (speed != 0) {
                speed = Inertia && std::abs(speed) > 1 ? speed * std::pow(kSlowing, seconds) : 0;
                at += speed * seconds;
                if (!Elastic) at += GapAfter(axis, speed * seconds);
            }
        }
        if (!(position == start)) MoveTo(position);
    }
    position = Content->AnchoredPosition();
    if (IsDragged() && Inertia && seconds > 0)
        Velocity = Velocity + ((position - _last) / seconds - Velocity) * std::min(1.f, seconds * 10);
    if (position == _last) return;
    _last = position;
    OnValueChanged(Share());
}

Vec2 ScrollRect::Share() const {
    Vec2 share;
    if (!Content) return share;
    for (int axis : {0, 1}) {
        Rect frame = Window()->Local(), content = Content->Local();
        float room = axis ? content.h - frame.h : content.w - frame.w;
        float low = Along(Content->Host().Position().xy(), axis) + (axis ? content.y - frame.y : content.x - frame.x);
        Along(share, axis) = room > 0 ? std::clamp(-low / room, 0.f, 1.f) : 0;
    }
    return share;
}

void ScrollRect::SetShare(Vec2 share) {
    if (!Content) return;
    UpdateLayouts();
    Velocity = {};
    Vec2 move;
    for (int axis : {0, 1}) {
        Rect frame = Window()->Local(), content = Content->Local();
        float room = std::max(0.f, axis ? content.h - frame.h : content.w - frame.w);
        float low = Along(Content->Host().Position().xy(), axis) + (axis ? content.y - frame.y : content.x - frame.x);
        Along(move, axis) = -Along(share, axis) * room - low;
        if (room <= 0) Along(move, axis) = GapAfter(axis, 0);
    }
    MoveTo(Content->AnchoredPosition() + move);
}

}  // namespace Engine
