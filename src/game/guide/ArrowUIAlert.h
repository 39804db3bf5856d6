#pragma once

#include "engine/Object.h"
#include "engine/ui/RectTransform.h"

enum class ArrowSide : int { RIGHT = 0, LEFT, TOP, BOTTOM };

// The guide's arrow to something of the interface: it bounces beside it, on a side where it covers no words, and follows it. Of
// what has been scrolled away it shows where it is to be found; what a window covers gets no arrow.
class ArrowUIAlert final : public Component {
 public:
    static ArrowUIAlert& Make();

    // Without a target it goes. `above`: also while something lies over the target.
    void Init(Object* target, ArrowSide side = ArrowSide::TOP, bool above = false);
    Object* Target() const { return _target.Get(); }
    bool IsShown() const;
    Vec2 Tip() const;  // a place on the target, right before the arrow, in screen pixels

    void LateUpdate() override;

 private:
    void Place();

    Ref<Object> _target, _content;
    ArrowSide _side = ArrowSide::TOP, _roomySide = ArrowSide::TOP;  // as wanted, and where there is room
    Rect _placed;                                                   // the target's place for which that was found
    double _lookedAt = 0;
    bool _above = false;
};
