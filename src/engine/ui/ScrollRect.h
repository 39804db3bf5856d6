#pragma once

#include "base/Signal.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Templates.h"

inline namespace Engine {

// Scrolls a content that is larger than its window, by dragging, flinging and the mouse wheel. Beyond its ends it resists and
// springs back. A cell inside it that handles drags itself may pass them on to this object's handlers.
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
    bool Elastic = true;  // false: can't be dragged beyond its ends
    bool Inertia = true;
    float WheelSensitivity = 100;  // canvas units per step
    Vec2 Velocity;                 // canvas units per second
    Signal<Vec2> OnValueChanged;   // Share(): 0 is left and bottom, 1 right and top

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
    void OnDisable() override { _pointers.clear(); }  // a disabled component gets no OnEndDrag
    bool IsDragged() const { return !_pointers.empty(); }

 private:
    float GapAfter(int axis, float move) const;  // the correction after this move that closes a gap at an end; 0 if none
    void MoveTo(Vec2 position);
    void Grab(const PointerEvent& event);

    std::vector<int> _pointers;  // ids of the pointers that drag it; it follows the last one
    bool _grabsAnew = false;     // the last one was lifted; the next OnDrag starts from the content's present position
    Vec2 _grabbed, _contentThen, _last;
};

}  // namespace Engine
