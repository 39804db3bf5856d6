#include "engine/ui/Layout.h"

#include "engine/ui/Graphic.h"

inline namespace Engine {

namespace {

std::vector<Ref<Object>> waiting;
const RectTransform* running = nullptr;  // being updated now; MarkLayout ignores changes that it makes itself

bool Arranges(const RectTransform& rect) { return rect.Parts.layout || rect.Parts.fitter; }

void Run(RectTransform& rect, int axis, bool everywhere) {
    if (rect.Parts.fitter) rect.Parts.fitter->Fit(axis);
    if (rect.Parts.layout) rect.Parts.layout->Place(axis);
    for (Object* child : rect.Host().Children())
        if (child->Rect && child->ActiveSelf() && (everywhere || Arranges(*child->Rect))) Run(*child->Rect, axis, everywhere);
}

}  // namespace

void MarkLayout(const Object& object) {
    RectTransform* top = nullptr;
    for (RectTransform* rect = object.Rect; rect; rect = rect->Parent()) {
        if (Arranges(*rect))
            top = rect;
        else if (rect != object.Rect)
            break;
    }
    if (!top || top == running || top->LayoutWaits) return;
    top->LayoutWaits = true;
    waiting.emplace_back(top->Host());
}

void UpdateLayouts() {
    // A layout may change the size of another one inside it, which marks that one. A few rounds settle this.
    for (int round = 0; round < 8 && !waiting.empty(); ++round) {
        auto now = std::move(waiting);
        waiting.clear();
        for (auto& object : now) {
            if (!object || !object->Active()) {
                if (object) object->Rect->LayoutWaits = false;
                continue;
            }
            running = object->Rect;
            for (int axis : {0, 1}) Run(*object->Rect, axis, false);
            running = nullptr;
            object->Rect->LayoutWaits = false;
        }
    }
}

void UpdateLayout(Object& object) {
    UpdateLayouts();
    if (!object.Rect) return;
    for (int axis : {0, 1}) Run(*object.Rect, axis, true);
    UpdateLayouts();
}

SizeHint SizeHintOf(const RectTransform& rect, int axis) {
    SizeHint hint;
    if (rect.Parts.layout) hint = rect.Parts.layout->GetSizeHint(axis);
    LayoutElement* element = rect.Parts.element;
    if (rect.Parts.graphic && !(element && Along(element->Preferred, axis) >= 0)) {
        SizeHint other = rect.Parts.graphic->GetSizeHint(axis);
        hint = {std::max(hint.min, other.min), std::max(hint.preferred, other.preferred),
                std::max(hint.flexible, other.flexible)};
    }
    if (element) {
        if (float min = Along(element->Min, axis); min >= 0) hint.min = min;
        if (float preferred = Along(element->Preferred, axis); preferred >= 0) hint.preferred = preferred;
        if (float flexible = Along(element->Flexible, axis); flexible >= 0) hint.flexible = flexible;
    }
    if (hint.min >= 0 || hint.flexible > 0) hint.preferred = std::max({hint.preferred, hint.min, 0.f});
    return hint;
}

void LayoutElement::OnEnable() { Host().Rect->Parts.element = this, MarkLayout(Host()); }
void LayoutElement::OnDisable() { MarkLayout(Host()), Host().Rect->Parts.element = nullptr; }
void LayoutGroup::OnEnable() { Host().Rect->Parts.layout = this, MarkLayout(Host()); }
void LayoutGroup::OnDisable() { Host().Rect->Parts.layout = nullptr; }
void SizeFitter::OnEnable() { Host().Rect->Parts.fitter = this, MarkLayout(Host()); }
void SizeFitter::OnDisable() { Host().Rect->Parts.fitter = nullptr; }

std::vector<RectTransform*> LayoutGroup::Members() const {
    std::vector<RectTransform*> members;
    members.reserve(Host().Children().size());
    for (Object* child : Host().Children())
        if (child->ActiveSelf() && child->Rect && !child->Doomed() &&
            !(child->Rect->Parts.element && child->Rect->Parts.element->Ignored))
            members.push_back(child->Rect);
    return members;
}

void LayoutGroup::Put(RectTransform& member, int axis, float start, float length) {
    Vec2 low = member.AnchorMin(), high = member.AnchorMax(), place = member.AnchoredPosition(), size = member.SizeDelta();
    float pivot = Along(member.Pivot(), axis);
    Along(low, axis) = Along(high, axis) = axis ? 1 : 0;
    Along(size, axis) = length;
    Along(place, axis) = axis ? -start - length * (1 - pivot) : start + length * pivot;
    member.Set(low, high, member.Pivot(), place, size);
}

// ---- lines -----------------------------------------------------------------------------------

SizeHint LineLayout::GetSizeHint(int axis) const {
    SizeHint sum{0, 0, -1};
    auto members = Members();
    for (RectTransform* member : members) {
        SizeHint hint = SizeHintOf(*member, axis);
        if (hint.preferred < 0) hint.min = hint.preferred = Along(member->Size(), axis);
        float min = std::max(0.f, hint.min);
        if (axis == _axis) {
            sum.min += min;
            sum.preferred += hint.preferred;
        } else {
            sum.min = std::max(sum.min, min);
            sum.preferred = std::max(sum.preferred, hint.preferred);
        }
    }
    float around = PadAlong(axis);
    if (axis == _axis && members.size() > 1) around += Along(Spacing, axis) * float(members.size() - 1);
    return {sum.min + around, sum.preferred + around, -1};
}

void LineLayout::Place(int axis) {
    auto members = Members();
    float room = Along(Host().Rect->Size(), axis) - PadAlong(axis);
    if (axis != _axis) {
        for (RectTransform* member : members) {
            SizeHint hint = SizeHintOf(*member, axis);
            float length = hint.preferred < 0 ? Along(member->Size(), axis) : std::max(hint.min, std::min(hint.preferred, room));
            if (Stretch || hint.flexible > 0) length = room;
            Put(*member, axis, PadBefore(axis) + (room - length) * AlignAlong(axis), length);
        }
        return;
    }
    std::vector<SizeHint> hints;
    float gap = Along(Spacing, axis), wanted = 0, give = 0, flexible = 0;
    for (RectTransform* member : members) {
        SizeHint hint = SizeHintOf(*member, axis);
        if (hint.preferred < 0) hint.min = hint.preferred = Along(member->Size(), axis);
        hint.min = std::max(0.f, hint.min);
        wanted += hint.preferred;
        give += hint.preferred - hint.min;
        flexible += std::max(0.f, hint.flexible);
        hints.push_back(hint);
    }
    float spare = room - wanted - gap * float(std::max<int>(0, int(members.size()) - 1)), at = PadBefore(axis);
    float shrink = spare < 0 && give > 0 ? std::min(1.f, -spare / give) : 0;
    if (spare > 0 && flexible <= 0) {
        if (Even && members.size() > 1)
            gap += spare / float(members.size() - 1);
        else
            at += spare * AlignAlong(axis);
    }
    for (std::size_t i = 0; i < members.size(); ++i) {
        float length = hints[i].preferred - (hints[i].preferred - hints[i].min) * shrink;
        if (spare > 0 && flexible > 0) length += spare * std::max(0.f, hints[i].flexible) / flexible;
        Put(*members[i], axis, at, length);
        at += length + gap;
    }
}

// ---- grids -----------------------------------------------------------------------------------

GridLayout::Shape GridLayout::ShapeFor(int members) const {
    if (Rows > 0) return {(members + Rows - 1) / Rows, std::min(Rows, members)};
    int columns = Columns;
    if (columns <= 0) {
        const float fit = (Host().Rect->Width() - PadAlong(0) + Spacing.x + 0.01f) / (Cell.x + Spacing.x);
        columns = fit >= float(members) ? std::max(1, members) : fit > 1 ? int(fit) : 1;  // `fit` may be infinite
    }
    return {std::min(columns, members), (members + columns - 1) / columns};
}

SizeHint GridLayout::GetSizeHint(int axis) const {
    Shape shape = ShapeFor(int(Members().size()));
    int count = axis ? shape.rows : shape.columns;
    float length = PadAlong(axis) + float(count) * Along(Cell, axis) + float(std::max(0, count - 1)) * Along(Spacing, axis);
    return {length, length, -1};
}

void GridLayout::Place(int axis) {
    auto members = Members();
    Shape shape = ShapeFor(int(members.size()));
    int count = axis ? shape.rows : shape.columns;
    float step = Along(Cell, axis) + Along(Spacing, axis);
    float spare = Along(Host().Rect->Size(), axis) - PadAlong(axis) - float(count) * step + Along(Spacing, axis);
    float start = PadBefore(axis) + spare * AlignAlong(axis);
    for (int i = 0; i < int(members.size()); ++i) {
        int column = Rows > 0 ? i / Rows : i % std::max(1, shape.columns),
            row = Rows > 0 ? i % Rows : i / std::max(1, shape.columns);
        Put(*members[std::size_t(i)], axis, start + float(axis ? row : column) * step, Along(Cell, axis));
    }
}

void SizeFitter::Fit(int axis) {
    RectTransform& rect = *Host().Rect;
    if (!(axis ? Height : Width) || (rect.Parent() && rect.Parent()->Parts.layout)) return;
    Vec2 size = rect.Size();
    if (float wanted = SizeHintOf(rect, axis).preferred; wanted >= 0) Along(size, axis) = wanted;
    rect.SetSize(size);
}

}  // namespace Engine
