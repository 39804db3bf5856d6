#pragma once

#include <optional>

#include "engine/Names.h"
#include "engine/Object.h"

class Building;
class BuildingView;

// A bouncing arrow above a building that the player should tap, and if wanted a sign at the edge of the screen while the
// building is out of view. It is invisible while a character speaks and while the guide points at a widget.
class ArrowAlert final : public Component {
 public:
    // The tip always marks a point where a tap reaches the building, or the bubble above it. Without room above the building
    // the arrow points at it from below.
    static ArrowAlert& Make(Object* parent, const BuildingView& view);
    // Also shows a sign at the screen's edge while the building is out of view.
    void PointFromEdge(Building& building, bool shown = true);
    Vec2 Tip() const { return _content->WorldPosition().xy(); }  // in the world
    bool IsBelow() const { return _spot && _spot->below; }
    static const ArrowAlert* Leading() { return _leading.Get(); }
    void Lead();  // makes it the arrow that leads the player: the others are invisible meanwhile, and its sign at the edge hops

    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;
    void OnDestroy() override;

 private:
    struct Spot {
        Ref<Object> bubble;
        bool below = false, onBubble = false;
        bool operator==(const Spot&) const = default;
    };
    void Place();
    float Fit();

    Ref<Object> _content, _indicator;
    Ref<SpriteRenderer> _picture;
    Ref<const BuildingView> _view;
    std::optional<Spot> _spot;  // the situation for which its position was chosen
    int _misses = 0;            // MissesAt that position
    double _placedAt = 0;       // when it was chosen
    static inline Ref<ArrowAlert> _leading;
};
