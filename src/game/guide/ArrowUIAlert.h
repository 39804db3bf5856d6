#pragma once

#include "engine/Object.h"
#include "engine/ui/RectTransform.h"

enum class ArrowSide : int { RIGHT = 0, LEFT, TOP, BOTTOM };

// The guide's arrow to a widget. It bounces beside the widget, on the side where it covers the least, and follows it. If the
// widget has been scrolled out of sight, the arrow stands at the list's edge and points to it. It hides while a window covers the
// widget.
class ArrowUIAlert final : public Component {
 public:
    static ArrowUIAlert& Make();

    // A null target hides the arrow. `above`: also shown while a window covers the target.
    void Init(Object* target, ArrowSide side = ArrowSide::TOP, bool above = false);
    Object* Target() const { return _target.Get(); }
    bool IsShown() const;
    Vec2 Tip() const;  // a point on the target, right at the arrow's tip, in screen pixels

    void LateUpdate() override;

 private:
    void Place();

    Ref<Object> _target, _content;
    ArrowSide _side = ArrowSide::TOP, _roomySide = ArrowSide::TOP;  // the side that was asked for, and the one that has room
    Rect _placed;                                                   // the target's rectangle for which _roomySide was found
    double _lookedAt = 0;
    bool _above = false;
};
