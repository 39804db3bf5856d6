#pragma once

#include "engine/ui/RectTransform.h"

// What a thing wants along one axis (0: width, 1: height). Negative: it does not say.
struct Wish {
    float min = -1, preferred = -1, flexible = -1;
};

// A component that knows how large it wants to be: texts, pictures, layouts, layout elements.
struct ILayoutSource {
    virtual Wish Wants(int axis) const = 0;
    virtual int LayoutPriority() const { return 0; }
};

// What the object wants: of each value the one with the highest priority, of equals the largest.
Wish Wants(const Object& object, int axis);

// Sizes given by hand; they go before what text or picture want.
class LayoutElement final : public Component, public ILayoutSource {
 public:
    Vec2 Min{-1, -1}, Preferred{-1, -1}, Flexible{-1, -1};
    bool Ignored = false;                    // the layout above leaves it alone
    void Changed();                          // after a change of a member

    Wish Wants(int axis) const override;
    int LayoutPriority() const override { return 1; }
};

struct Padding {
    float left = 0, top = 0, right = 0, bottom = 0;
};

// Base of what places its children. It runs when something below it changed, before the next picture.
class LayoutGroup : public Component, public ILayoutSource {
 public:
    Padding Pad;
    Vec2 Spacing;
    Vec2 Align{0, 1};                        // where the children stand in spare room: 0 left or bottom, 1 right or top

    virtual void Place() = 0;
    void Changed();
    void OnEnable() override { Changed(); }
    void OnDisable() override { Changed(); }

 protected:
    std::vector<RectTransform*> Members() const;
    static void Put(RectTransform& member, Vec2 corner, Vec2 size);   // the upper left corner from the parent's upper left, y down
};

// Side by side or one below the other.
class LineLayout : public LayoutGroup {
 public:
    explicit LineLayout(int axis) : _axis(axis) {}
    bool Stretch = false;                    // members as thick as the line
    bool Even = false;                       // spare room goes between the members

    void Place() override;
    Wish Wants(int axis) const override;

 private:
    int _axis;
};

struct HorizontalLayout final : LineLayout { HorizontalLayout() : LineLayout(0) {} };
struct VerticalLayout final : LineLayout { VerticalLayout() : LineLayout(1) {} };

class GridLayout final : public LayoutGroup {
 public:
    Vec2 Cell{100, 100};
    int Columns = 0;                         // 0: as many as fit
    int Rows = 0;                            // fills column by column, so many below each other

    void Place() override;
    Wish Wants(int axis) const override;
};

// Gives the object the size that its content wants.
class SizeFitter final : public Component {
 public:
    bool Width = false, Height = false;

    void Fit(int axis);
};

// Something that a layout depends on changed at this object.
void MarkLayout(const Object& object);
// Brings the layout below the object up to date now, children before their parents.
void UpdateLayout(Object& object);
