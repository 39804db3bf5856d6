#pragma once

#include "engine/ui/RectTransform.h"

inline namespace Engine {

// The size that an object wants along one axis (0: width, 1: height). Negative values are not set.
struct SizeHint {
    float min = -1, preferred = -1, flexible = -1;
};

inline float& Along(Vec2& v, int axis) { return axis ? v.y : v.x; }
inline float Along(const Vec2& v, int axis) { return axis ? v.y : v.x; }

// The size that an object wants: as its LayoutElement says, otherwise the larger of what its layout and its graphic want.
SizeHint SizeHintOf(const RectTransform& rect, int axis);

// Overrides the size that the object wants in a layout.
class LayoutElement final : public Component {
 public:
    Vec2 Min{-1, -1}, Preferred{-1, -1}, Flexible{-1, -1};
    bool Ignored = false;  // the parent's layout does not place it

    void OnEnable() override;
    void OnDisable() override;
};

struct Padding {
    float left = 0, top = 0, right = 0, bottom = 0;
};

// Base of components that place the children of their object. They do so before the frame is drawn, if something below them has
// changed. After changing one of these members, call MarkLayout.
class LayoutGroup : public Component {
 public:
    Padding Pad;
    Vec2 Spacing;
    Vec2 Align{0, 1};  // of the children in spare room: 0 left or bottom, 1 right or top

    virtual SizeHint GetSizeHint(int axis) const = 0;
    virtual void Place(int axis) = 0;  // called for widths first, as heights may depend on them
    void OnEnable() override;
    void OnDisable() override;

 protected:
    std::vector<RectTransform*> Members() const;
    float PadBefore(int axis) const { return axis ? Pad.top : Pad.left; }
    float PadAlong(int axis) const { return axis ? Pad.top + Pad.bottom : Pad.left + Pad.right; }
    float AlignAlong(int axis) const { return axis ? 1 - Align.y : Align.x; }
    // `start` is the distance from the left or upper edge.
    static void Put(RectTransform& member, int axis, float start, float length);
};

// Places children side by side (axis 0) or one below the other (axis 1). A child without a preferred size keeps its size.
class LineLayout : public LayoutGroup {
 public:
    explicit LineLayout(int axis) : _axis(axis) {}
    bool Stretch = false;  // all members as wide as the column or as high as the row
    bool Even = false;     // spare room is distributed between the members

    SizeHint GetSizeHint(int axis) const override;
    void Place(int axis) override;

 private:
    int _axis;
};

struct HorizontalLayout final : LineLayout {
    HorizontalLayout() : LineLayout(0) {}
};
struct VerticalLayout final : LineLayout {
    VerticalLayout() : LineLayout(1) {}
};

class GridLayout final : public LayoutGroup {
 public:
    Vec2 Cell{100, 100};
    int Columns = 0;  // 0: as many as fit
    int Rows = 0;     // above 0: fills column by column, with that many rows

    SizeHint GetSizeHint(int axis) const override;
    void Place(int axis) override;

 private:
    struct Shape {
        int columns, rows;
    };
    Shape ShapeFor(int members) const;
};

// Gives the object the size that it wants. Does nothing if the parent has a layout, which sets the size itself.
class SizeFitter final : public Component {
 public:
    bool Width = false, Height = false;

    void Fit(int axis);
    void OnEnable() override;
    void OnDisable() override;
};

// Call this when the object has changed in a way that matters to a layout. The layout is updated before the next drawing.
void MarkLayout(const Object& object);
// Updates the layouts at and below the object now.
void UpdateLayout(Object& object);
// Updates all marked layouts. App calls it once a frame, before drawing.
void UpdateLayouts();

}  // namespace Engine
