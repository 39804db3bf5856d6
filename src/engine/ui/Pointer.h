#pragma once

#include <vector>

#include "base/Owner.h"
#include "base/Vector.h"

inline namespace Engine {

class Object;

// What a pointer (the mouse or a finger) does. Components get it by implementing the interfaces below. The topmost object under
// the pointer gets the event; if it has no handler, the nearest parent that has one. Positions are screen pixels, y upwards.
struct PointerEvent {
    int Id = -1;  // the mouse: -1, which stands for its left button; fingers count from 0
    Vec2 Position, PressPosition, Delta;
    float Scroll = 0;  // wheel steps, positive away from the player
    bool Dragging = false;
    Ref<Object> Over;        // topmost under the pointer now
    Ref<Object> Pressed;     // the object that handles the press
    Ref<Object> Dragged;     // the object that handles the drag
    bool MayClick = false;   // the release may be a click; false for a stray tap, and once another object is dragged
    bool Cancelled = false;  // the press was ended by the device, not by the player
};

struct IPointerDown {
    virtual void OnPointerDown(PointerEvent& event) = 0;
};
// For the object that handled the press, wherever the pointer is released.
struct IPointerUp {
    virtual void OnPointerUp(PointerEvent& event) = 0;
};
// Only when the pointer is released over the object that was pressed.
struct IPointerClick {
    virtual void OnPointerClick(PointerEvent& event) = 0;
    // True for what people tap quickly on purpose, like an arrow that scrolls. Anything else gets one click of a double tap.
    virtual bool MayRepeat() const { return false; }
};
// When the pointer moves onto the object or one of its children.
struct IPointerEnter {
    virtual void OnPointerEnter(PointerEvent& event) = 0;
};
struct IPointerExit {
    virtual void OnPointerExit(PointerEvent& event) = 0;
};
struct IBeginDrag {
    virtual void OnBeginDrag(PointerEvent& event) = 0;
};
struct IDrag {
    virtual void OnDrag(PointerEvent& event) = 0;
};
struct IEndDrag {
    virtual void OnEndDrag(PointerEvent& event) = 0;
};
struct IScroll {
    virtual void OnScroll(PointerEvent& event) = 0;
};

// Sends pointer events to the interface. Step does so once a frame, from Input. Tests may call Press, Move and so on directly.
class EventSystem {
 public:
    static void Step();
    static void Press(int id, Vec2 at);
    static void Move(int id, Vec2 at);
    static void Release(int id, Vec2 at);
    static void Wheel(Vec2 at, float steps);
    static void Cancel(int id);  // ends its press without a click

    // All interface objects at that point that pointers hit, topmost first.
    static std::vector<Object*> At(Vec2 screenPoint);
    static Object* TopAt(Vec2 screenPoint);
    static bool IsOverInterface(Vec2 screenPoint) { return TopAt(screenPoint); }
    static bool IsOverInterface(int id);  // the pointer with that id, where it was last

    // Many people tap twice where once is enough. The second tap is stray and does nothing, in the interface and on the map:
    // - if the first one has changed what lies there: the player means what was there before, and has to pause first;
    // - if it meets the same button again, unless that MayRepeat.
    static bool IsStray(Vec2 screenPoint);  // whether a press there now would be such a second tap
    // Call it when the next tap where the last one was would do something else from now on: a window opens, a button asks for a
    // confirmation, or a building has handed over its goods. Taps there are then stray until the player pauses.
    static void AwaitPause();

    // How far a pressed pointer must move until that is a drag, in canvas units.
    static constexpr float kDragThreshold = 10;

    static void Clear();  // forgets all pointers; called by App::Close and between tests
};

}  // namespace Engine
