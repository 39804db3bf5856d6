#pragma once

#include <vector>

#include "base/Owner.h"
#include "base/Vector.h"

inline namespace Engine {

class Object;

// What a pointer does, told to components that implement one of the interfaces below. The topmost thing under the pointer hears
// it; what it does not handle goes up to its parents. Places are screen pixels, y upwards.
struct PointerEvent {
    int Id = -1;  // the mouse: -1, which stands for its left button; fingers count from 0
    Vec2 Position, PressPosition, Delta;
    float Scroll = 0;  // wheel steps, positive away from the player
    bool Dragging = false;
    Ref<Object> Over;        // topmost under the pointer now
    Ref<Object> Pressed;     // what took the press
    Ref<Object> Dragged;     // what takes the drag
    bool MayClick = false;   // no drag has begun since the press
    bool Cancelled = false;  // the press was ended by the device, not by the player
};

struct IPointerDown {
    virtual void OnPointerDown(PointerEvent& event) = 0;
};
struct IPointerUp {
    virtual void OnPointerUp(PointerEvent& event) = 0;
};  // to what took the press, wherever the pointer is
struct IPointerClick {
    virtual void OnPointerClick(PointerEvent& event) = 0;
};  // released over the thing that was pressed
struct IPointerEnter {
    virtual void OnPointerEnter(PointerEvent& event) = 0;
};  // when it moves onto the thing; to all its parents too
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

// Tells the interface what the pointers do. Step reads Input once a frame; tests and tools may call the rest themselves.
class EventSystem {
 public:
    static void Step();
    static void Press(int id, Vec2 at);
    static void Move(int id, Vec2 at);
    static void Release(int id, Vec2 at);
    static void Wheel(Vec2 at, float steps);
    static void Cancel(int id);  // ends its press without a click

    // Everything of the interface below the point, topmost first.
    static std::vector<Object*> At(Vec2 screenPoint);
    static Object* TopAt(Vec2 screenPoint);
    static bool IsOverInterface(Vec2 screenPoint) { return TopAt(screenPoint); }
    static bool IsOverInterface(int id);  // the pointer of that id, as it was seen last
    // Whether a press there now would be the second half of a double tap on the interface: what that has uncovered is not meant.
    static bool IsSecondTap(Vec2 screenPoint);
    // The same of the click that is being told: it answers nothing that the first half has asked.
    static bool IsSecondTap();

    // How far a pressed pointer travels before it drags, in pixels at 1440 x 810.
    static constexpr float kDragThreshold = 10;

    static void Clear();  // between tests
};

}  // namespace Engine
