#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/Names.h"
#include "engine/Object.h"
#include "engine/ui/Templates.h"

class Building;
struct E_BuildingRemove;

// A behaviour whose arrow has two pictures: the one "_free" is for while this does not hold.
struct IIndicated {
    virtual bool IsIndicated() const = 0;
};

// An arrow at the edge of the screen to something on the map that is out of sight. A tap leads there.
class UiIndicator final : public Component {
 public:
    void Init(Building& building, Object* target);  // without a target: the building
    void UpdateIcon();                              // after a change of its state
    void Hop();                                     // every few seconds: it matters now

    void Awake() override;
    void OnEnable() override;
    void Update() override;

 private:
    void CalmDown();
    void ShowMe();
    void HideMe();
    void Fade(float alpha, float seconds);
    bool InSight() const;
    bool IsDoubled() const;
    bool IsCovered() const;
    std::optional<Vec2> EdgePoint(Vec2 target) const;
    void PointAt(Vec2 target, Vec2 edge);
    void OnBuildingRemove(const E_BuildingRemove& event);

    Ref<Building> _building;
    std::int64_t _buildingId = 0;
    Ref<Object> _target;
    Ref<SpriteRenderer> _targetRenderer;
    CanvasGroup* _canvasGroup = nullptr;
    bool _active = false, _matters = false;
    int _frames = 0;
    float _shownFor = 0;  // seconds
};

// The part of the screen that is free for arrows: a polygon of points that stand around the buttons in the template.
class IndicatorField final : public Component {
 public:
    struct IndicatorLine {
        Vec2 Point1, Point2;
    };
    std::vector<IndicatorLine> Lines;  // in screen pixels

    void UpdateLines();  // after buttons came or went
    void Start() override;
    void LateUpdate() override;

 private:
    Vec2 FreePoint(Vec2 to) const;
    void KeepOffBubbles(Object& arrow, Vec2 along, std::span<Object* const> arrows) const;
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
