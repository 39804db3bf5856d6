#pragma once

#include <optional>

#include "engine/Names.h"
#include "engine/Object.h"

class Building;
struct E_BuildingRemove;

// For behaviours whose arrow has two pictures: the one called "_free" shows while IsIndicated is false.
struct IIndicated {
    virtual bool IsIndicated() const = 0;
};

// An arrow at the edge of the screen that points to something on the map that is out of view. A tap on it moves the view there.
class UiIndicator final : public Component {
 public:
    // `target`: the part of the building to point to; null for the building itself.
    void Init(Building& building, Object* target);
    void UpdateIcon();  // call it when the building's state has changed
    void Hop();         // from now on it hops every few seconds, and panels don't hide it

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
