#pragma once

#include <optional>

#include "engine/Names.h"
#include "engine/Object.h"

class Building;
class BuildingView;

// A bouncing arrow over a building that waits for the player, and one at the edge of the screen while that is out of sight. It
// steps back while the guide points at something of the interface.
class ArrowAlert final : public Component {
 public:
    static ArrowAlert& Make(Object* parent);
    void Init(Building& building);
    // Puts the tip where a finger meets the building now, or the bubble that hangs above it.
    void StandOn(const BuildingView& view);
    Vec2 Tip() const { return _content->WorldPosition().xy(); }  // on the map
    static const ArrowAlert* Leading() { return _leading.Get(); }
    void Lead();  // the others step back, too, while it shows the way; its sign at the edge hops

    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;
    void OnDestroy() override;

 private:
    void Fit();  // into the screen

    Ref<Object> _content, _indicator, _bubble;
    Ref<SpriteRenderer> _picture;
    std::optional<bool> _isFree;  // the place that was wanted
    static inline Ref<ArrowAlert> _leading;
};
