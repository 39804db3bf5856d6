#include "engine/ui/Pointer.h"

#include <memory>

#include "base/Log.h"
#include "base/Lookup.h"
#include "engine/Input.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

inline namespace Engine {

namespace {

struct Hand {
    PointerEvent event;
    bool pressed = false;
    bool waits = false;               // an object has appeared under it while it rested, and is not entered yet
    std::vector<Ref<Object>> inside;  // the objects that it has entered: the innermost first, then its parents
};
std::vector<std::unique_ptr<Hand>> hands;

struct {
    double when = -1;
    Vec2 where;
} lastClick;
bool isSecondTap = false;  // whether the click that is being handled is one

Hand& HandOf(int id) {
    for (auto& hand : hands)
        if (hand->event.Id == id) return *hand;
    hands.push_back(std::make_unique<Hand>());
    hands.back()->event.Id = id;
    return *hands.back();
}

// Calls the handler of every active component of the object that has one; false when there is none.
template <class Handler>
bool Call(Object* object, void (Handler::*what)(PointerEvent&), PointerEvent& event) {
    if (!object) return false;
    std::vector<std::pair<Ref<Component>, Handler*>> handlers;
    for (auto& component : object->Components())
        if (component->IsActiveAndEnabled())
            if (auto* handler = dynamic_cast<Handler*>(component.get())) handlers.emplace_back(component.get(), handler);
    for (auto& [component, handler] : handlers)
        if (component) Guarded(object->Name, [&] { (handler->*what)(event); });
    return !handlers.empty();
}

// Returns the object itself or its nearest parent that has such a handler, or null.
template <class Handler>
Object* HandlerOf(Object* object) {
    for (; object; object = object->Parent())
        for (auto& component : object->Components())
            if (component->IsActiveAndEnabled() && dynamic_cast<Handler*>(component.get())) return object;
    return nullptr;
}

// Updates what the pointer is over, and sends enter and exit events. An object that appears under a resting pointer is entered
// only when the pointer moves: a window that opens there must not show a tooltip at once.
void Enter(Hand& hand, Object* over, bool moves = true) {
    if (hand.event.Over == over && (over || hand.inside.empty()) && !(moves && hand.waits)) return;
    hand.event.Over = over;
    std::vector<Ref<Object>> now;
    for (Object* object = over; object; object = object->Parent()) now.emplace_back(object);
    auto before = std::exchange(hand.inside, now);
    hand.waits = !moves;
    if (!moves) std::erase_if(hand.inside, [&](const Ref<Object>& object) { return !Contains(before, object); });
    for (auto& object : before)
        if (object && !Contains(now, object)) Call(object.Get(), &IPointerExit::OnPointerExit, hand.event);
    for (auto& object : now)
        if (moves && object && !Contains(before, object)) Call(object.Get(), &IPointerEnter::OnPointerEnter, hand.event);
}

void MoveHand(Hand& hand, Vec2 at, bool presses = false) {
    hand.event.Delta = at - hand.event.Position;
    hand.event.Position = at;
    Enter(hand, EventSystem::TopAt(at), presses || !(hand.event.Delta == Vec2{}));
}

void EndPress(Hand& hand, bool click) {
    PointerEvent& event = hand.event;
    if (!hand.pressed) return;
    hand.pressed = false;
    event.Cancelled = !click;
    Call(event.Pressed.Get(), &IPointerUp::OnPointerUp, event);
    Object* clicked = click && event.MayClick ? HandlerOf<IPointerClick>(event.Over.Get()) : nullptr;
    if (clicked && event.Pressed == clicked) {
        isSecondTap = EventSystem::IsSecondTap(event.Position);
        lastClick = {Time::UnscaledNow(), event.Position};
        Call(clicked, &IPointerClick::OnPointerClick, event);
        isSecondTap = false;
    }
    event.Pressed = nullptr;
    event.MayClick = false;
    if (std::exchange(event.Dragging, false)) Call(event.Dragged.Get(), &IEndDrag::OnEndDrag, event);
    event.Dragged = nullptr;
    if (event.Id >= 0) Enter(hand, nullptr);  // a lifted finger is over nothing
}

bool Collect(const RectTransform& rect, Vec2 point, std::vector<Object*>& found, bool onlyTop) {
    if (rect.Parts.group && !rect.Parts.group->BlocksRaycasts) return false;
    if (!rect.Parts.mask || rect.Covers(point)) {
        auto& children = rect.Host().Children();
        for (std::size_t i = children.size(); i-- > 0;)
            if (children[i]->Rect && children[i]->ActiveSelf() && Collect(*children[i]->Rect, point, found, onlyTop)) return true;
    }
    if (rect.Parts.graphic && rect.Parts.graphic->RaycastTarget && rect.Covers(point)) {
        found.push_back(&rect.Host());
        return onlyTop;
    }
    return false;
}

std::vector<Object*> Hits(Vec2 point, bool onlyTop) {
    std::vector<Object*> found;
    auto& canvases = Canvas::All();
    for (std::size_t i = canvases.size(); i-- > 0;)
        if (canvases[i]->IsActiveAndEnabled() && Collect(*canvases[i]->Host().Rect, point, found, onlyTop)) break;
    return found;
}

}  // namespace

std::vector<Object*> EventSystem::At(Vec2 screenPoint) { return Hits(screenPoint, false); }

Object* EventSystem::TopAt(Vec2 screenPoint) {
    auto found = Hits(screenPoint, true);
    return found.empty() ? nullptr : found.front();
}

bool EventSystem::IsOverInterface(int id) {
    for (auto& hand : hands)
        if (hand->event.Id == id) return bool(hand->event.Over);
    return false;
}

bool EventSystem::IsSecondTap(Vec2 screenPoint) {
    constexpr double kSeconds = 0.3;
    constexpr float kReach = 40;  // pixels at 1440 x 810
    const float scale = Canvas::All().empty() ? 1 : Canvas::All().front()->ScaleFactor();
    return lastClick.when >= 0 && Time::UnscaledNow() <= lastClick.when + kSeconds &&
           (screenPoint - lastClick.where).Length() <= kReach * scale;
}

bool EventSystem::IsSecondTap() { return isSecondTap; }

void EventSystem::Press(int id, Vec2 at) {
    Hand& hand = HandOf(id);
    EndPress(hand, false);
    MoveHand(hand, at, true);
    PointerEvent& event = hand.event;
    event.PressPosition = at;
    event.Delta = {};
    event.MayClick = true;
    event.Cancelled = false;
    hand.pressed = true;
    Object* over = event.Over.Get();
    Object* takesPress = HandlerOf<IPointerDown>(over);
    Object* takesClick = HandlerOf<IPointerClick>(over);
    event.Dragged = HandlerOf<IDrag>(over);
    event.Pressed = takesPress ? takesPress : takesClick;
    Call(takesPress, &IPointerDown::OnPointerDown, event);
}

void EventSystem::Move(int id, Vec2 at) {
    Hand& hand = HandOf(id);
    MoveHand(hand, at);
    PointerEvent& event = hand.event;
    if (!hand.pressed || !event.Dragged) return;
    if (!event.Dragging) {
        float scale = Canvas::All().empty() ? 1 : Canvas::All().front()->ScaleFactor();
        if ((at - event.PressPosition).Length() < kDragThreshold * scale) return;
        event.Dragging = true;
        Call(event.Dragged.Get(), &IBeginDrag::OnBeginDrag, event);
        // A button that was pressed inside the dragged object is released without a click.
        if (!(event.Pressed == event.Dragged)) {
            Call(event.Pressed.Get(), &IPointerUp::OnPointerUp, event);
            event.Pressed = nullptr;
            event.MayClick = false;
        }
    }
    if (!(event.Delta == Vec2{})) Call(event.Dragged.Get(), &IDrag::OnDrag, event);
}

void EventSystem::Release(int id, Vec2 at) {
    Hand& hand = HandOf(id);
    if (!(at == hand.event.Position)) Move(id, at);
    EndPress(hand, true);
}

void EventSystem::Cancel(int id) { EndPress(HandOf(id), false); }

void EventSystem::Wheel(Vec2 at, float steps) {
    Hand& hand = HandOf(Pointer::kMouse);
    hand.event.Scroll = steps;
    Call(HandlerOf<IScroll>(TopAt(at)), &IScroll::OnScroll, hand.event);
    hand.event.Scroll = 0;
}

void EventSystem::Step() {
    for (const Pointer& pointer : Input::Pointers()) {
        if (pointer.Pressed)
            Press(pointer.Id, pointer.Position);
        else if (pointer.Cancelled)
            Cancel(pointer.Id);
        else if (pointer.Released)
            Release(pointer.Id, pointer.Position);
        else if (Hand& hand = HandOf(pointer.Id); !(pointer.Position == hand.event.Position) || Time::FrameCount() % 8 == 0)
            Move(pointer.Id, pointer.Position);  // every 8th frame also finds what has appeared under a resting pointer
    }
    if (float steps = Input::Wheel()) Wheel(Input::MousePosition(), steps);
}

void EventSystem::Clear() {
    hands.clear();
    lastClick = {};
}

}  // namespace Engine
