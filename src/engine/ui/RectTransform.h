#pragma once

#include "engine/Object.h"

inline namespace Engine {
class CanvasGroup;
class Graphic;
class LayoutElement;
class LayoutGroup;
class Mask;
class SizeFitter;
class UIEffect;

// The rectangle of an interface object. The two anchors are points in the parent's rectangle, as shares from 0 to 1. The size
// is the distance between the anchors plus SizeDelta. The object's position is that of its pivot. Lengths are in canvas units,
// which are pixels at 1440 x 810, and y points upwards.
class RectTransform final : public Component {
 public:
    // Creates an interface object of 100 x 100 in the middle of its parent.
    static RectTransform& Make(std::string name, Object* parent);

    Vec2 AnchorMin() const { return _anchorMin; }
    Vec2 AnchorMax() const { return _anchorMax; }
    Vec2 Pivot() const { return _pivot; }
    Vec2 SizeDelta() const { return _sizeDelta; }
    Vec2 AnchoredPosition() const;  // the pivot's distance from AnchorPoint()
    Vec2 OffsetMin() const;         // from the lower left anchor to the lower left corner
    Vec2 OffsetMax() const;
    void SetAnchors(Vec2 min, Vec2 max) { Set(min, max, _pivot, AnchoredPosition(), _sizeDelta); }
    void SetPivot(Vec2 pivot) { Set(_anchorMin, _anchorMax, pivot, AnchoredPosition(), _sizeDelta); }
    void SetSizeDelta(Vec2 delta) { Set(_anchorMin, _anchorMax, _pivot, AnchoredPosition(), delta); }
    void SetAnchoredPosition(Vec2 position);
    void SetOffsets(Vec2 min, Vec2 max);
    void Fill() { Set({0, 0}, {1, 1}, _pivot, {0, 0}, {0, 0}); }  // exactly the parent's rectangle
    // Sets everything at once.
    void Set(Vec2 anchorMin, Vec2 anchorMax, Vec2 pivot, Vec2 anchoredPosition, Vec2 sizeDelta);

    Vec2 Size() const { return _size; }
    float Width() const { return _size.x; }
    float Height() const { return _size.y; }
    void SetSize(Vec2 size) { SetSizeDelta(_sizeDelta + size - _size); }  // keeps the anchors
    void SetWidth(float width) { SetSize({width, _size.y}); }

    Rect Local() const { return {-_pivot.x * _size.x, -_pivot.y * _size.y, _size.x, _size.y}; }  // relative to the pivot
    Rect OnScreen() const;  // what it covers, in screen pixels
    bool Covers(Vec2 screenPoint) const { return Local().Contains(ToLocal(screenPoint)); }
    Vec2 ToLocal(Vec2 screenPoint) const { return Host().ToWorld().Inverse()(screenPoint); }
    RectTransform* Parent() const { return Host().Parent() ? Host().Parent()->Rect : nullptr; }

    // The object's active components of these kinds, or null. They register themselves, which saves a search in every frame.
    struct {
        Graphic* graphic = nullptr;
        CanvasGroup* group = nullptr;
        Mask* mask = nullptr;
        UIEffect* effect = nullptr;
        LayoutGroup* layout = nullptr;
        LayoutElement* element = nullptr;
        SizeFitter* fitter = nullptr;
    } Parts;
    bool LayoutWaits = false;  // marked by MarkLayout and not updated yet

    void OnEnable() override;
    void OnDisable() override;
    void OnMoved() override;
    void OnChildrenChanged() override;

 private:
    // The point between the anchors that corresponds to the pivot: their middle if the pivot is the middle of the rectangle. In
    // the coordinates of the parent.
    Vec2 AnchorPoint() const;
    void Refresh();

    Vec2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f}, _sizeDelta{100, 100}, _size{100, 100};
    Vec2 _anchorPoint;  // AnchorPoint() at the last Refresh
    Object* _parentSeen = nullptr;
};

}  // namespace Engine
