#include "engine/draw/Collider.h"

#include <cmath>
#include <tuple>

#include "engine/Object.h"

inline namespace Engine {

bool IsInside(const Outline& outline, Vec2 point) {
    bool inside = false;
    for (std::size_t i = 0, before = outline.size() - 1; i < outline.size(); before = i++) {
        const Vec2 a = outline[i], b = outline[before];
        if ((a.y > point.y) != (b.y > point.y) && point.x < (b.x - a.x) * (point.y - a.y) / (b.y - a.y) + a.x) inside = !inside;
    }
    return inside;
}

// A grid over the map, in which colliders are found by their place. Changed colliders are updated in it before the next search.
class ColliderGrid {
 public:
    static ColliderGrid& The() {
        static ColliderGrid* grid = new ColliderGrid;  // never deleted: some colliders are destroyed at the very end
        return *grid;
    }

    void Add(Collider& collider) {
        collider._shown = true;
        if (!collider._serial) collider._serial = ++_lastSerial;
        Change(collider);
    }
    void Remove(Collider& collider) {
        if (!collider._shown) return;
        collider._shown = false;
        if (collider._listed >= 0) {
            _changed[std::size_t(collider._listed)] = _changed.back();
            _changed.back()->_listed = collider._listed;
            _changed.pop_back();
            collider._listed = -1;
        }
        Unlink(collider);
    }
    void Change(Collider& collider) {
        if (!collider._shown || collider._listed >= 0) return;
        collider._listed = int(_changed.size());
        _changed.push_back(&collider);
    }

    template <class Visit>
    void At(Vec2 world, Visit&& visit) {
        UpdateChanged();
        for (Collider* collider : _cells[std::size_t(Row(world.y) * kColumns + Column(world.x))])
            if (collider->_box.Contains(world) && Contains(*collider, world) && !visit(*collider)) return;
    }

    void In(const Rect& world, std::vector<Collider*>& found) {
        UpdateChanged();
        for (int y = Row(world.y); y <= Row(world.Top()); ++y)
            for (int x = Column(world.x); x <= Column(world.Right()); ++x)
                for (Collider* collider : _cells[std::size_t(y * kColumns + x)])
                    if (collider->_box.Touches(world)) found.push_back(collider);
        std::sort(found.begin(), found.end());
        found.erase(std::unique(found.begin(), found.end()), found.end());
    }

    void UpdateChanged() {
        for (std::size_t i = 0; i < _changed.size(); ++i) {
            Collider& collider = *_changed[i];
            collider._listed = -1;
            Unlink(collider);
            collider._outlines.clear();
            collider.Shape(collider._outlines);
            const Affine& toWorld = collider.Host().ToWorld();
            float left = 1e9f, low = 1e9f, right = -1e9f, high = -1e9f;
            for (Outline& outline : collider._outlines)
                for (Vec2& point : outline) {
                    point = toWorld(point);
                    left = std::min(left, point.x), right = std::max(right, point.x);
                    low = std::min(low, point.y), high = std::max(high, point.y);
                }
            collider._box = right > left ? Rect{left, low, right - left, high - low} : Rect{};
            if (right <= left) continue;
            collider._cells[0] = Column(left), collider._cells[1] = Row(low), collider._cells[2] = Column(right),
            collider._cells[3] = Row(high);
            Each(collider, [&](std::vector<Collider*>& cell) { cell.push_back(&collider); });
        }
        _changed.clear();
    }

    static bool Contains(const Collider& collider, Vec2 point) {
        return std::ranges::any_of(collider._outlines, [&](const Outline& outline) { return IsInside(outline, point); });
    }

    // Puts those first whose pictures are drawn above the others'.
    static void Sort(std::vector<Collider*>& found) {
        using Place = std::tuple<int, float, std::int64_t, Collider*>;
        std::vector<Place> places;
        for (Collider* one : found)
            places.emplace_back(-int(LayerOf(*one)), one->Host().WorldZ(), -std::int64_t(one->_serial), one);
        std::sort(places.begin(), places.end());
        std::ranges::transform(places, found.begin(), [](const Place& place) { return std::get<Collider*>(place); });
    }

 private:
    static SortingLayer LayerOf(const Collider& collider) {
        std::vector<Renderer*> pictures;
        collider.Host().CollectInChildren(pictures);
        for (Renderer* picture : pictures)
            if (picture->Layer() > SortingLayer::Shadow) return picture->Layer();
        return SortingLayer::Building;
    }

    static constexpr int kColumns = 64, kRows = 64;
    static constexpr float kCell = 4.4f;

    static int Cell(float at, int count) {
        return int(std::clamp(std::floor(at / kCell) + float(count / 2), 0.0f, float(count - 1)));
    }
    static int Column(float x) { return Cell(x, kColumns); }
    static int Row(float y) { return Cell(y, kRows); }
    template <class Change>
    void Each(Collider& collider, Change&& change) {
        for (int y = collider._cells[1]; y <= collider._cells[3]; ++y)
            for (int x = collider._cells[0]; x <= collider._cells[2]; ++x) change(_cells[std::size_t(y * kColumns + x)]);
    }
    void Unlink(Collider& collider) {
        Each(collider, [&](std::vector<Collider*>& cell) {
            *std::find(cell.begin(), cell.end(), &collider) = cell.back();
            cell.pop_back();
        });
        collider._cells[2] = -1, collider._cells[0] = 0;
    }

    std::vector<std::vector<Collider*>> _cells{std::size_t(kColumns * kRows)};
    std::vector<Collider*> _changed;
    unsigned _lastSerial = 0;
};

void Collider::OnEnable() { ColliderGrid::The().Add(*this); }
void Collider::OnDisable() { ColliderGrid::The().Remove(*this); }
void Collider::Changed() { ColliderGrid::The().Change(*this); }
bool Collider::Contains(Vec2 world) const {
    ColliderGrid::The().UpdateChanged();
    return _shown && _box.Contains(world) && ColliderGrid::Contains(*this, world);
}
Rect Collider::WorldBox() const { return ColliderGrid::The().UpdateChanged(), _box; }

void Collider::At(Vec2 world, TouchLayer layer, std::vector<Collider*>& found) {
    ColliderGrid::The().At(world, [&](Collider& collider) {
        if (collider.Layer == layer) found.push_back(&collider);
        return true;
    });
}
bool Collider::AnyAt(Vec2 world, TouchLayer layer) {
    bool any = false;
    ColliderGrid::The().At(world, [&](Collider& collider) { return !(any = collider.Layer == layer); });
    return any;
}
std::vector<Collider*> Collider::NearestAt(Vec2 world) {
    std::vector<Collider*> found;
    ColliderGrid::The().At(world, [&](Collider& collider) { return found.push_back(&collider), true; });
    ColliderGrid::Sort(found);
    return found;
}

std::vector<Collider*> Collider::In(const Rect& world) {
    std::vector<Collider*> found;
    ColliderGrid::The().In(world, found);
    ColliderGrid::Sort(found);
    return found;
}

void PolygonCollider::SetPaths(std::vector<Outline> paths, Vec2 offset) {
    _paths = std::move(paths);
    _offset = offset;
    Changed();
}
void PolygonCollider::SetPaths(Sprite sprite, Vec2 offset) {
    std::vector<Outline> paths = sprite.Outline();
    for (Outline& path : paths)
        for (Vec2& point : path) point = point / kSpritePixels;
    SetPaths(std::move(paths), offset);
}
void PolygonCollider::Shape(std::vector<Outline>& outlines) const {
    for (const Outline& path : _paths) {
        if (path.size() < 3) continue;
        for (Vec2& point : outlines.emplace_back(path)) point += _offset;
    }
}

void CircleCollider::Set(Vec2 middle, float radius) {
    _middle = middle, _radius = radius;
    Changed();
}
void CircleCollider::Shape(std::vector<Outline>& outlines) const {
    Outline& outline = outlines.emplace_back();
    for (int i = 0; i < 24; ++i)
        outline.push_back(_middle + Vec2{std::cos(float(i) * 0.2617994f), std::sin(float(i) * 0.2617994f)} * _radius);
}

}  // namespace Engine
