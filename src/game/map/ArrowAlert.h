#pragma once

#include <optional>

#include "engine/Names.h"
#include "engine/Object.h"

class Building;
class BuildingView;

// A bouncing arrow over a building that waits for the player, and one at the edge of the screen while that is out of sight. It
// steps back while somebody speaks, and while the guide points at something of the interface.
class ArrowAlert final : public Component {
 public:
    // Its tip stays where a finger meets the building, or the bubble that hangs above it. Where there is no room above, the arrow
    // comes from below, to the building's foot, and hides nothing of it.
    static ArrowAlert& Make(Object* parent, const BuildingView& view);
    void PointFromEdge(Building& building, bool shown = true);   // as well, while the building is out of sight
    Vec2 Tip() const { return _content->WorldPosition().xy(); }  // on the map
    bool IsBelow() const { return _spot && _spot->below; }
    static const ArrowAlert* Leading() { return _leading.Get(); }
    void Lead();  // the others step back, too, while it shows the way; its sign at the edge hops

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
    std::optional<Spot> _spot;  // for which its place was chosen,
    int _misses = 0;            // and how well a finger met it there
    static inline Ref<ArrowAlert> _leading;
};
