#pragma once

#include <span>
#include <vector>

#include "engine/Component.h"
#include "engine/draw/Renderer.h"

inline namespace Engine {

enum class TouchLayer : std::uint8_t { Default, Building };

using Outline = std::vector<Vec2>;
bool IsInside(const Outline& outline, Vec2 point);

// A shape on the map by which things are touched, as long as it is active.
class Collider : public Component {
 public:
    TouchLayer Layer = TouchLayer::Default;

    bool Contains(Vec2 world) const;
    Rect WorldBox() const;  // empty for a shape without an area

    void OnEnable() override;
    void OnDisable() override;
    void OnMoved() override { Changed(); }

    // Adds all colliders of the layer that contain the point, in no particular order.
    static void At(Vec2 world, TouchLayer layer, std::vector<Collider*>& found);
    static bool AnyAt(Vec2 world, TouchLayer layer);
    // All colliders of any layer that contain the point. Those whose objects are drawn on top come first.
    static std::vector<Collider*> NearestAt(Vec2 world);
    static std::vector<Collider*> In(const Rect& world);  // colliders whose boxes touch it, topmost first

 protected:
    virtual void Shape(std::vector<Outline>& outlines) const = 0;  // in the coordinates of its object
    void Changed();

 private:
    friend class ColliderGrid;
    std::vector<Outline> _outlines;  // in the world
    Rect _box;
    int _cells[4] = {0, 0, -1, -1};  // those of the grid that it lies in: left, low, right, high
    unsigned _serial = 0;            // higher for one that became active later; 0: not yet active
    int _listed = -1;                // its index in the list of changed colliders
    bool _shown = false;
};

// One or more polygons. A point is inside if any of them contains it.
class PolygonCollider final : public Collider {
 public:
    const std::vector<Outline>& Paths() const { return _paths; }
    Vec2 Offset() const { return _offset; }
    void SetPaths(std::vector<Outline> paths, Vec2 offset = {});
    void SetPath(Outline path, Vec2 offset = {}) { SetPaths({std::move(path)}, offset); }
    // Takes the sprite's outline. The sprite's front pixel is at the object's place.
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

// Returns one outline around all paths, empty when there are none. Coordinates are rounded towards zero, to 1/100. Paths that
// don't touch can't be joined: only one of them remains.
Outline JoinPaths(std::span<const Outline> paths);

}  // namespace Engine
