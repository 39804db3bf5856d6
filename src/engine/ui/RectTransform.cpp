#include "engine/ui/RectTransform.h"

#include "engine/ui/Layout.h"

inline namespace Engine {

RectTransform& RectTransform::Make(std::string name, Object* parent) {
    Object& object = Object::Make(std::move(name), parent);
    RectTransform& rect = object.Add<RectTransform>();
    object.Rect = &rect;
    rect._parentSeen = parent;
    rect.Refresh();
    if (rect.IsActiveAndEnabled()) MarkLayout(object);
    return rect;
}

Vec2 RectTransform::AnchorPoint() const {
    RectTransform* parent = Parent();
    if (!parent) return {};
    ::Rect area = parent->Local();
    Vec2 share = _anchorMin + (_anchorMax - _anchorMin) * _pivot;
    return Vec2{area.x, area.y} + Vec2{area.w, area.h} * share;
}

Vec2 RectTransform::AnchoredPosition() const { return Host().Position().xy() - _anchorPoint; }
Vec2 RectTransform::OffsetMin() const { return AnchoredPosition() - _sizeDelta * _pivot; }
Vec2 RectTransform::OffsetMax() const { return AnchoredPosition() + _sizeDelta * (Vec2{1, 1} - _pivot); }

void RectTransform::SetAnchoredPosition(Vec2 position) { Host().SetPosition({_anchorPoint + position, Host().Position().z}); }

void RectTransform::SetOffsets(Vec2 min, Vec2 max) { Set(_anchorMin, _anchorMax, _pivot, min + (max - min) * _pivot, max - min); }

void RectTransform::Set(Vec2 anchorMin, Vec2 anchorMax, Vec2 pivot, Vec2 anchoredPosition, Vec2 sizeDelta) {
    bool turnsChildren = !(pivot == _pivot);
    _anchorMin = anchorMin;
    _anchorMax = anchorMax;
    _pivot = pivot;
    _sizeDelta = sizeDelta;
    Host().SetPosition({_anchorPoint + anchoredPosition, Host().Position().z});
    Vec2 before = _size;
    Refresh();
    if (turnsChildren && before == _size)
        for (Object* child : Host().Children())
            if (child->Rect) child->Rect->Refresh();
}

// Updates position and size after a change of the anchors or of the parent. The position is stored only in the object, so it is
// moved by as much as the anchors have moved.
void RectTransform::Refresh() {
    Vec2 anchor = AnchorPoint();
    if (!(anchor == _anchorPoint)) {
        Vec2 moved = anchor - _anchorPoint;
        _anchorPoint = anchor;
        Host().SetPosition(Host().Position() + moved);
    }
    RectTransform* parent = Parent();
    Vec2 size = parent ? _sizeDelta + parent->_size * (_anchorMax - _anchorMin) : _sizeDelta;
    if (size == _size) return;
    _size = size;
    for (Object* child : Host().Children())
        if (child->Rect) child->Rect->Refresh();
    if (IsActiveAndEnabled()) MarkLayout(Host());
}

::Rect RectTransform::OnScreen() const {
    const Affine& place = Host().ToWorld();
    ::Rect own = Local();
    Vec2 corners[] = {place({own.x, own.y}), place({own.Right(), own.y}), place({own.x, own.Top()}),
                      place({own.Right(), own.Top()})};
    Vec2 low = corners[0], high = corners[0];
    for (Vec2 corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void RectTransform::OnEnable() {
    if (Host().Rect) MarkLayout(Host());
}

void RectTransform::OnDisable() {
    if (RectTransform* parent = Parent()) MarkLayout(parent->Host());
}

void RectTransform::OnMoved() {
    if (Host().Parent() == _parentSeen) return;
    _parentSeen = Host().Parent();
    Refresh();
}

void RectTransform::OnChildrenChanged() {
    if (IsActiveAndEnabled()) MarkLayout(Host());
}

}  // namespace Engine
