#pragma once

#include "engine/Names.h"
#include "engine/Object.h"

class Building;

// A bouncing arrow over a building that waits for the player, and one at the edge of the screen while that is out of sight. It
// steps back while the guide points at something of the interface.
class ArrowAlert final : public Component {
 public:
    static ArrowAlert& Make(Object* parent);
    void Init(Building& building);
    static const ArrowAlert* Leading() { return _leading.Get(); }
    void Lead();  // the others step back, too, while it shows the way; its sign at the edge hops

    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;
    void OnDestroy() override;

 private:
    void KeepClear();  // of what the guide asks for at the upper edge

    Ref<Object> _aside, _content, _indicator;
    Ref<SpriteRenderer> _picture;
    static inline Ref<ArrowAlert> _leading;
};
