#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/Object.h"
#include "engine/ui/Templates.h"

// The part of the screen that is free for arrows to what is out of sight: a polygon of points that stand around the buttons in
// the template. It keeps those arrows off each other and off all that lies there.
class IndicatorField final : public Component {
 public:
    struct IndicatorLine {
        Vec2 Point1, Point2;
    };
    std::vector<IndicatorLine> Lines;  // in screen pixels

    // Where the way from one point of the screen to another leaves the field. None: the other lies within.
    std::optional<Vec2> Exit(Vec2 from, Vec2 to) const;

    void UpdateLines();  // after buttons came or went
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

// A corner of the field: <IndicatorPoint left="60" bottom="60"/>. With beside="Sales" count="2" it is one only while the object
// called "Sales" shows so many things; the highest count holds for more, too, when `more` is set.
class IndicatorPoint final : public Component, public IFromTemplate {
 public:
    void Read(const Attributes& attributes) override;
    bool Counts(const Object& screen) const;

 private:
    std::string _beside;
    int _count = 0;
    bool _more = false;
};
