#pragma once

#include "base/Vector.h"
#include "engine/Touchables.h"

inline namespace Engine {

// For components that react to the pointer on their object's colliders. Only the topmost collider under it counts. A press on the
// interface is not for the map, even if the window closes before the release. All calls except PointerDown also come while a
// window covers the map there: handlers ask EventSystem::IsOverInterface if that matters.
struct IMapPointer {
    virtual void PointerDown() {}  // pressed on it
    virtual void PointerDrag() {}  // in every frame from the press to the release, wherever the pointer is
    virtual void PointerUp() {}    // released after a press on it, wherever the pointer is; not after MapPointer::Cancel
    virtual void PointerEnter() {}
    virtual void PointerExit() {}

 protected:
    ~IMapPointer() = default;
};

class Camera;
class Collider;

class MapPointer {
 public:
    // Called once a frame with the pointer's place in screen pixels.
    static void Step(Vec2 screen, bool held);
    static void Cancel();  // ends the press without PointerUp, with PointerExit instead
    // Adds everything on the visible part of the map that can be touched, topmost first. The names are those of the objects.
    static void List(std::vector<Touchable>& found);
    static Touchable Touch(Collider& collider, const Camera& camera);
    static void Clear();  // between tests
};

}  // namespace Engine
