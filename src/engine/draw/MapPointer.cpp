#include "engine/draw/MapPointer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/Log.h"
#include "engine/Object.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Collider.h"
#include "engine/ui/Pointer.h"

inline namespace Engine {

namespace {

Ref<Collider> hovered, pressed;
bool wasHeld = false;

void Call(const Ref<Collider>& collider, void (IMapPointer::*what)()) {
    if (!collider) return;
    Ref<Object> object = collider->Host();
    const std::string name = object->Name;
    std::vector<Ref<Component>> listeners;  // any call may destroy some of them
    for (auto& component : object->Components())
        if (dynamic_cast<IMapPointer*>(component.get())) listeners.emplace_back(component.get());
    for (const Ref<Component>& listener : listeners)
        if (listener) Guarded("pointer on " + name, [&] { (dynamic_cast<IMapPointer*>(listener.Get())->*what)(); });
}

// Points spread over a box of size 1, from its middle outwards.
const std::vector<Vec2>& PointsOutwards() {
    static const std::vector<Vec2> kPoints = [] {
        constexpr int kSteps = 9;
        std::vector<Vec2> points;
        for (int i = 0; i < kSteps * kSteps; ++i)
            points.push_back({(float(i % kSteps) + 0.5f) / kSteps, (float(i / kSteps) + 0.5f) / kSteps});
        const auto away = [](Vec2 point) { return (point - Vec2{0.5f, 0.5f}).Length(); };
        std::stable_sort(points.begin(), points.end(), [&](Vec2 one, Vec2 other) { return away(one) < away(other); });
        return points;
    }();
    return kPoints;
}

}  // namespace

void MapPointer::Step(Vec2 screen, bool held) {
    Camera* camera = Camera::Main();
    std::vector<Collider*> below;
    if (camera) below = Collider::NearestAt(camera->ToWorld(screen));
    Ref<Collider> now = below.empty() ? nullptr : below.front();
    if (now != hovered) {
        Call(hovered, &IMapPointer::PointerExit);
        hovered = now;
        Call(hovered, &IMapPointer::PointerEnter);
    }
    if (held && !wasHeld) {
        const bool isForInterface = EventSystem::IsOverInterface(screen) || EventSystem::IsStray(screen);
        pressed = isForInterface ? nullptr : now;
        Call(pressed, &IMapPointer::PointerDown);
    }
    if (held && wasHeld) Call(pressed, &IMapPointer::PointerDrag);
    if (!held && wasHeld) {
        Call(pressed, &IMapPointer::PointerUp);
        pressed = nullptr;
    }
    wasHeld = held;
}

void MapPointer::Cancel() { Call(std::exchange(pressed, nullptr), &IMapPointer::PointerExit); }

// The result's Point is the one nearest to the collider's middle at which nothing covers it.
Touchable MapPointer::Touch(Collider& collider, const Camera& camera) {
    Rect box = collider.WorldBox();
    Touchable one{collider.Host().Name, "", camera.OnScreen(box), {}, false};
    one.Point = one.Place.Center();
    for (const Vec2 share : PointsOutwards()) {
        // Taps hit whole pixels, so test the rounded point: something else may already be above it there.
        const Vec2 exact = camera.ToScreen({box.x + box.w * share.x, box.y + box.h * share.y});
        const Vec2 point{std::round(exact.x), std::round(exact.y)}, world = camera.ToWorld(point);
        if (!collider.Contains(world) || !camera.View().Contains(world)) continue;
        if (Collider::NearestAt(world).front() != &collider || EventSystem::TopAt(point)) continue;
        one.Point = point;
        one.Reachable = true;
        break;
    }
    return one;
}

void MapPointer::List(std::vector<Touchable>& found) {
    Camera* camera = Camera::Main();
    if (!camera) return;
    for (Collider* collider : Collider::In(camera->View()))
        for (auto& component : collider->Host().Components())
            if (dynamic_cast<IMapPointer*>(component.get())) {
                found.push_back(Touch(*collider, *camera));
                break;
            }
}

void MapPointer::Clear() {
    hovered = pressed = nullptr;
    wasHeld = false;
}

}  // namespace Engine
