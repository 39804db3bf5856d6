#include "engine/draw/MapPointer.h"

#include "base/Log.h"
#include "engine/Object.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Collider.h"

namespace {

Ref<Collider> over, pressed;
bool wasHeld = false;

void Tell(const Ref<Collider>& collider, void (IMapPointer::*what)()) {
    if (!collider) return;
    Ref<Object> object = collider->Host();
    const std::string name = object->Name;
    std::vector<Ref<Component>> listeners;   // any call may destroy some of them
    for (auto& component : object->Components())
        if (dynamic_cast<IMapPointer*>(component.get())) listeners.emplace_back(component.get());
    for (const Ref<Component>& listener : listeners)
        if (listener) Guarded("pointer on " + name, [&] { (dynamic_cast<IMapPointer*>(listener.Get())->*what)(); });
}

}  // namespace

void MapPointer::Step(Vec2 screen, bool held) {
    Camera* camera = Camera::Main();
    std::vector<Collider*> below;
    if (camera) below = Collider::NearestAt(camera->ToWorld(screen));
    Ref<Collider> now = below.empty() ? nullptr : below.front();
    if (now != over) {
        Tell(over, &IMapPointer::PointerExit);
        over = now;
        Tell(over, &IMapPointer::PointerEnter);
    }
    Tell(over, &IMapPointer::PointerOver);
    if (held && !wasHeld) {
        pressed = now;
        Tell(pressed, &IMapPointer::PointerDown);
    }
    if (held && wasHeld) Tell(pressed, &IMapPointer::PointerDrag);
    if (!held && wasHeld) {
        Tell(pressed, &IMapPointer::PointerUp);
        pressed = nullptr;
    }
    wasHeld = held;
}

void MapPointer::Clear() {
    over = pressed = nullptr;
    wasHeld = false;
}
