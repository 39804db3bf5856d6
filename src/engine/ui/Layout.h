#pragma once

#include "engine/ui/RectTransform.h"

inline namespace Engine {

// What a thing wants along one axis (0: width, 1: height). Negative: it does not say.
struct Wish {
    float min = -1, preferred = -1, flexible = -1;
};

inline float& Along(Vec2& v, int axis) { return axis ? v.y : v.x; }
inline float Along(const Vec2& v, int axis) { return axis ? v.y : v.x; }

// What the object wants: what its layout element says, else the larger of what its layout and its picture or text want.
Wish Wants(const RectTransform& rect, int axis);

// Sizes given by hand.
class LayoutElement final : public Component {
 public:
    Vec2 Min{-1, -1}, Preferred{-1, -1}, Flexible{-1, -1};
    bool Ignored = false;  // the layout above leaves it alone

    void OnEnable() override;
    void OnDisable() override;
};

struct Padding {
    float left = 0, top = 0, right = 0, bottom = 0;
};

// Base of what places its children. It runs at the end of the frame in which something below it changed; after changing a member
// call MarkLayout.
class LayoutGroup : public Component {
 public:
    Padding Pad;
    Vec2 Spacing;
    Vec2 Align{0, 1};  // where the children stand in spare room: 0 left or bottom, 1 right or top

    virtual Wish Wants(int axis) const = 0;
    virtual void Place(int axis) = 0;  // widths first, as heights may follow from them
    void OnEnable() override;
    void OnDisable() override;

 protected:
    std::vector<RectTransform*> Members() const;
    float Before(int axis) const { return axis ? Pad.top : Pad.left; }
    float PadAlong(int axis) const { return axis ? Pad.top + Pad.bottom : Pad.left + Pad.right; }
    float AlignAlong(int axis) const { return axis ? 1 - Align.y : Align.x; }
    // From the left or upper edge.
    static void Put(RectTransform& member, int axis, float start, float length);
};

// Side by side or one below the other. Who does not say what it wants keeps its size.
class LineLayout : public LayoutGroup {
 public:
    explicit LineLayout(int axis) : _axis(axis) {}
    bool Stretch = false;  // members as thick as the line
    bool Even = false;     // spare room goes between the members

    Wish Wants(int axis) const override;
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
    int Rows = 0;     // above 0: fills column by column, so many below each other

    Wish Wants(int axis) const override;
    void Place(int axis) override;

 private:
    struct Shape {
        int columns, rows;
    };
    Shape ShapeFor(int members) const;
};

// Gives the object the size that it wants. Within a layout the layout does that already.
class SizeFitter final : public Component {
 public:
    bool Width = false, Height = false;

    void Fit(int axis);
    void OnEnable() override;
    void OnDisable() override;
};

// Something that a layout depends on changed at this object.
void MarkLayout(const Object& object);
// Brings the layouts at and below the object up to date now.
void UpdateLayout(Object& object);
// All that were marked; before drawing, once a frame.
void UpdateLayouts();

}  // namespace Engine
