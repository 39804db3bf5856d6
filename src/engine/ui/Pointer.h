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
    bool MayClick = false;   // the release may be a click; false once the press has become a drag of another object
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
    // Whether a press there now would be the second tap of a double tap on the interface. Such a press should be ignored: the
    // player doesn't mean what the first tap has just uncovered.
    static bool IsSecondTap(Vec2 screenPoint);
    // The same for the click that is being handled. Such a click must not confirm what the first tap has asked for.
    static bool IsSecondTap();
    // Call it when a window opens over everything else. A tap that comes at once, where the last one was, presses no button in
    // it: the player meant what was there before.
    static void WindowOpens();
    // Whether a tap there now would press no button for such a reason.
    static bool IsIgnored(Vec2 screenPoint);

    // How far a pressed pointer must move until that is a drag, in canvas units.
    static constexpr float kDragThreshold = 10;

    static void Clear();  // forgets all pointers; called by App::Close and between tests
};

}  // namespace Engine
