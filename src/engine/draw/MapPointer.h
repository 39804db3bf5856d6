#pragma once

#include "base/Vector.h"
#include "engine/Touchables.h"

inline namespace Engine {

// Hears what the pointer does to the colliders of its object. The nearest collider under the pointer takes it.
struct IMapPointer {
    virtual void PointerDown() {}  // pressed on it
    virtual void PointerDrag() {}  // in every frame from the press to the release, wherever the pointer is
    virtual void PointerUp() {}    // released after a press on it, wherever the pointer is
    virtual void PointerEnter() {}
    virtual void PointerExit() {}

 protected:
    ~IMapPointer() = default;
};

class Camera;
class Collider;

class MapPointer {
 public:
    // Once a frame: where the pointer is, in screen pixels, and whether it is held down.
    static void Step(Vec2 screen, bool held);
    // What can be touched on the map in sight, nearest first, by the names of the colliders' objects.
    static void List(std::vector<Touchable>& found);
    static Touchable Touch(Collider& collider, const Camera& camera);
    static void Clear();  // between scenes and tests
};

}  // namespace Engine
