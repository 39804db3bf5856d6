#pragma once

#include "base/Signal.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Templates.h"

inline namespace Engine {

// A content larger than its window, moved by dragging, flinging and the wheel. Past its ends it gives and springs back. A cell
// that takes the drag for itself may pass single events on to the handlers below.
class ScrollRect final : public Component,
                         public IFromTemplate,
                         public IBeginDrag,
                         public IDrag,
                         public IEndDrag,
                         public IScroll,
                         public IPointerDown {
 public:
    Ref<RectTransform> Content;  // the child "Content"; its parent is the window
    bool Horizontal = true, Vertical = true;
    bool Elastic = true;  // false: stops dead at its ends
    bool Inertia = true;
    float WheelSensitivity = 100;  // canvas units a step
    Vec2 Velocity;                 // canvas units a second
    Signal<Vec2> OnValueChanged;   // the share scrolled: 0 left and bottom, 1 right and top

    Vec2 Share() const;
    void SetShare(Vec2 share);
    RectTransform* Window() const { return Content ? Content->Parent() : nullptr; }

    void Read(const Attributes& attributes) override;  // way="horizontal" or "vertical"
    void Awake() override;
    void OnPointerDown(PointerEvent&) override { Velocity = {}; }
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;
    void LateUpdate() override;
    void OnDisable() override { _hands.clear(); }  // nobody hears any more that they lift
    bool IsDragged() const { return !_hands.empty(); }

 private:
    float Back(int axis, float move) const;  // how far it must go back after this move to leave no gap
    void MoveTo(Vec2 position);
    void Grab(const PointerEvent& event);

    std::vector<int> _hands;  // that drag it; it follows the last one
    bool _grabs = false;      // that hand holds it where it is next
    Vec2 _grabbed, _contentThen, _last;
};

}  // namespace Engine
