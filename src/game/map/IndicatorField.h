#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/Object.h"
#include "engine/ui/Templates.h"

// The part of the screen that is free for arrows to things out of view (UiIndicator): a polygon whose corners the template sets
// around the buttons. It keeps those arrows off each other and off signs and bubbles.
class IndicatorField final : public Component {
 public:
    struct IndicatorLine {
        Vec2 Point1, Point2;
    };
    std::vector<IndicatorLine> Lines;  // in screen pixels

    // The point where the line between two points of the screen leaves the field. Empty when `to` is inside.
    std::optional<Vec2> Exit(Vec2 from, Vec2 to) const;

    void UpdateLines();  // call it when buttons have appeared or disappeared
    void Start() override;
    void LateUpdate() override;

 private:
    using Arrows = std::span<Object* const>;

    Vec2 FreePoint(Vec2 to) const;
    Vec2 AlongEdge(Vec2 at) const;
    void Move(Object& arrow, Vec2 by) const;
    void KeepApart(Arrows arrows) const;
    void KeepOffBubbles(Object& arrow, Arrows others) const;
    void KeepBelowSigns(Arrows arrows) const;
};

// A corner of the field: <IndicatorPoint left="60" bottom="60"/>. With beside="Sales" count="2" it only counts while the object
// "Sales" shows exactly two things, or with `more` at least two.
class IndicatorPoint final : public Component, public IFromTemplate {
 public:
    void Read(const Attributes& attributes) override;
    bool Counts(const Object& screen) const;

 private:
    std::string _beside;
    int _count = 0;
    bool _more = false;
};
