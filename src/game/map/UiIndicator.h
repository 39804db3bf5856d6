#pragma once

#include <optional>

#include "engine/Names.h"
#include "engine/Object.h"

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
