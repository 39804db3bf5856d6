#pragma once

#include <span>
#include <vector>

#include "engine/Component.h"
#include "engine/draw/Renderer.h"

inline namespace Engine {

enum class TouchLayer : std::uint8_t { Default, Building };

using Outline = std::vector<Vec2>;
bool IsInside(const Outline& outline, Vec2 point);

// A shape in the world that a finger or a ray can meet, as long as it is switched on.
class Collider : public Component {
 public:
    TouchLayer Layer = TouchLayer::Default;

    bool Contains(Vec2 world) const;
    Rect WorldBox() const;  // empty for a shape without an area

    void OnEnable() override;
    void OnDisable() override;
    void OnMoved() override { Changed(); }

    // All that contain the point, in no order.
    static void At(Vec2 world, TouchLayer layer, std::vector<Collider*>& found);
    static bool AnyAt(Vec2 world, TouchLayer layer);
    // The same over all layers, nearest first: in the order in which the pictures of their objects cover each other.
    static std::vector<Collider*> NearestAt(Vec2 world);
    static std::vector<Collider*> In(const Rect& world);  // whose boxes touch it, nearest first

 protected:
    virtual void Shape(std::vector<Outline>& outlines) const = 0;  // in the frame of its object
    void Changed();

 private:
    friend class ColliderGrid;
    std::vector<Outline> _outlines;  // in the world
    Rect _box;
    int _cells[4] = {0, 0, -1, -1};  // of the grid that holds it: left, low, right, high
    unsigned _age = 0;
    int _listed = -1;
    bool _shown = false;
};

// One or more polygons; what lies in any of them belongs to it.
class PolygonCollider final : public Collider {
 public:
    const std::vector<Outline>& Paths() const { return _paths; }
    Vec2 Offset() const { return _offset; }
    void SetPaths(std::vector<Outline> paths, Vec2 offset = {});
    void SetPath(Outline path, Vec2 offset = {}) { SetPaths({std::move(path)}, offset); }
    // The sprite's own outline; its front pixel lies on the object's place.
    void SetPaths(Sprite sprite, Vec2 offset = {});

 private:
    void Shape(std::vector<Outline>& outlines) const override;
    std::vector<Outline> _paths;
    Vec2 _offset;
};

class CircleCollider final : public Collider {
 public:
    void Set(Vec2 middle, float radius);

 private:
    void Shape(std::vector<Outline>& outlines) const override;
    Vec2 _middle;
    float _radius = 0.5f;
};

// One outline around all paths; empty when there are none. They are joined one after another on a grid of 1/100: what does not
// touch the first ones is left out.
Outline JoinPaths(std::span<const Outline> paths);

}  // namespace Engine
