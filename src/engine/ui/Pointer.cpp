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

// The state of the mouse or of one finger.
struct PointerState {
    PointerEvent event;
    bool pressed = false;
    bool waits = false;                // an object has appeared under the resting pointer; it is entered when the pointer moves
    std::vector<Ref<Object>> entered;  // the objects that it has entered: the innermost first, then its parents
};
std::vector<std::unique_ptr<PointerState>> states;

// The last tap that wasn't stray.
struct {
    double when = -1;  // or later: since when the player has to pause
    Vec2 where;
    Ref<Component> met;
    bool onMap = false;
    bool awaitsPause = false;
} lastTap;

PointerState& StateOf(int id) {
    for (auto& state : states)
        if (state->event.Id == id) return *state;
    states.push_back(std::make_unique<PointerState>());
    states.back()->event.Id = id;
    return *states.back();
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
void Enter(PointerState& state, Object* over, bool moves = true) {
    if (state.event.Over == over && (over || state.entered.empty()) && !(moves && state.waits)) return;
    state.event.Over = over;
    std::vector<Ref<Object>> now;
    for (Object* object = over; object; object = object->Parent()) now.emplace_back(object);
    auto before = std::exchange(state.entered, now);
    state.waits = !moves;
    if (!moves) std::erase_if(state.entered, [&](const Ref<Object>& object) { return !Contains(before, object); });
    for (auto& object : before)
        if (object && !Contains(now, object)) Call(object.Get(), &IPointerExit::OnPointerExit, state.event);
    for (auto& object : now)
        if (moves && object && !Contains(before, object)) Call(object.Get(), &IPointerEnter::OnPointerEnter, state.event);
}

void MoveTo(PointerState& state, Vec2 at, bool presses = false) {
    state.event.Delta = at - state.event.Position;
    state.event.Position = at;
    Enter(state, EventSystem::TopAt(at), presses || !(state.event.Delta == Vec2{}));
}

// What a tap there meets: the component that takes clicks, or else the surface that stops them. Null: it reaches the map.
Component* MetAt(Vec2 point) {
    Object* top = EventSystem::TopAt(point);
    if (const Object* clickable = HandlerOf<IPointerClick>(top))
        for (auto& component : clickable->Components())
            if (component->IsActiveAndEnabled() && dynamic_cast<IPointerClick*>(component.get())) return component.get();
    return top ? top->Rect->Parts.graphic : nullptr;
}

// Whether another tap there would do something else than the last one.
bool HasChanged() {
    const Component* there = MetAt(lastTap.where);
    return lastTap.awaitsPause || lastTap.met != there || lastTap.onMap == bool(there);
}

void EndPress(PointerState& state, bool click) {
    PointerEvent& event = state.event;
    if (!state.pressed) return;
    state.pressed = false;
    event.Cancelled = !click;
    Call(event.Pressed.Get(), &IPointerUp::OnPointerUp, event);
    Object* clicked = HandlerOf<IPointerClick>(event.Over.Get());
    if (click && event.MayClick && event.Pressed == clicked) {
        Component* met = MetAt(event.Position);
        lastTap = {Time::UnscaledNow(), event.Position, met, !met};
        Call(clicked, &IPointerClick::OnPointerClick, event);
    }
    event.Pressed = nullptr;
    event.MayClick = false;
    if (std::exchange(event.Dragging, false)) Call(event.Dragged.Get(), &IEndDrag::OnEndDrag, event);
    event.Dragged = nullptr;
    if (event.Id >= 0) Enter(state, nullptr);  // a lifted finger is over nothing
}

bool Collect(const RectTransform& rect, Vec2 point, std::vector<Object*>& found, bool onlyTop) {
    if (rect.Parts.group && !rect.Parts.group->BlocksRaycasts) return false;
    if (rect.Host().Scale() == Vec2{}) return false;  // it only begins to grow; Covers() would always be true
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
    for (auto& state : states)
        if (state->event.Id == id) return bool(state->event.Over);
    return false;
}

bool EventSystem::IsStray(Vec2 screenPoint) {
    constexpr double kSeconds = 0.3;
    constexpr float kReach = 40;  // pixels at 1440 x 810
    const float scale = Canvas::All().empty() ? 1 : Canvas::All().front()->ScaleFactor();
    if (lastTap.when < 0 || Time::UnscaledNow() > lastTap.when + kSeconds) return false;
    if ((screenPoint - lastTap.where).Length() > kReach * scale) return false;
    if (HasChanged()) return true;
    Component* met = MetAt(screenPoint);
    const auto* clickable = dynamic_cast<IPointerClick*>(met);
    return clickable && lastTap.met == met && !clickable->MayRepeat();
}

void EventSystem::AwaitPause() {
    lastTap.when = Time::UnscaledNow();
    lastTap.awaitsPause = true;
}

void EventSystem::Press(int id, Vec2 at) {
    PointerState& state = StateOf(id);
    EndPress(state, false);
    MoveTo(state, at, true);
    PointerEvent& event = state.event;
    event.PressPosition = at;
    event.Delta = {};
    event.MayClick = !IsStray(at);
    if (!event.MayClick && HasChanged()) lastTap.when = Time::UnscaledNow();
    event.Cancelled = false;
    state.pressed = true;
    Object* over = event.Over.Get();
    Object* takesPress = HandlerOf<IPointerDown>(over);
    Object* takesClick = HandlerOf<IPointerClick>(over);
    event.Dragged = HandlerOf<IDrag>(over);
    event.Pressed = takesPress ? takesPress : takesClick;
    Call(takesPress, &IPointerDown::OnPointerDown, event);
}

void EventSystem::Move(int id, Vec2 at) {
    PointerState& state = StateOf(id);
    MoveTo(state, at);
    PointerEvent& event = state.event;
    if (!state.pressed || !event.Dragged) return;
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
    Move(id, at);  // also when it rests: a window may have opened there since
    EndPress(StateOf(id), true);
}

void EventSystem::Cancel(int id) { EndPress(StateOf(id), false); }

void EventSystem::Wheel(Vec2 at, float steps) {
    PointerState& state = StateOf(Pointer::kMouse);
    state.event.Scroll = steps;
    Call(HandlerOf<IScroll>(TopAt(at)), &IScroll::OnScroll, state.event);
    state.event.Scroll = 0;
}

void EventSystem::Step() {
    for (const Pointer& pointer : Input::Pointers()) {
        if (pointer.Pressed)
            Press(pointer.Id, pointer.Position);
        else if (pointer.Cancelled)
            Cancel(pointer.Id);
        else if (pointer.Released)
            Release(pointer.Id, pointer.Position);
        else if (PointerState& state = StateOf(pointer.Id);
                 !(pointer.Position == state.event.Position) || Time::FrameCount() % 8 == 0)
            Move(pointer.Id, pointer.Position);  // every 8th frame also finds what has appeared under a resting pointer
    }
    if (float steps = Input::Wheel()) Wheel(Input::MousePosition(), steps);
}

void EventSystem::Clear() {
    states.clear();
    lastTap = {};
}

}  // namespace Engine
