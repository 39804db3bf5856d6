#pragma once

#include "engine/Names.h"
#include "engine/ui/ScrollRect.h"
#include "game/ui/BaseElement.h"

class ScrollEvents;

// A cell that can be dragged out of its list onto the farm, where it acts as a tool. Along the list the drag scrolls it.
class MovedElement : public BaseElement, public IBeginDrag, public IDrag, public IEndDrag {
 public:
    bool AnyAnglesDrag = false;  // the first touch of a drag pulls it out, in any direction
    bool Moveable = true;
    bool HasWorked = false;  // since it hangs on the finger, something has come of it

    static inline std::function<void()> HideActions;  // set by the action panel

    void Init(ScrollRect* scrollArea, bool anyAnglesDrag = false, bool moveable = true);
    void ResetElement() override;
    void EndMove();  // as if the finger was lifted

    void Update() override;
    void OnBeginDrag(PointerEvent& event) final;
    void OnDrag(PointerEvent& event) final;
    void OnEndDrag(PointerEvent& event) final;
    void OnPointerUp(PointerEvent& event) override;

 protected:
    virtual void OnMove(Vec3 point) = 0;  // in screen pixels, in frames in which it moved
    virtual void OnDragMove(PointerEvent&) {}
    virtual void OnBeginMove(PointerEvent&) {}
    virtual void OnEndMove(PointerEvent* event) {}  // null when something else ended it
    void OnHidden() override;
    void HidePanels();  // after a tool was applied

    bool _descriptionMove = false;  // the description follows the finger
    Vec3 _toolDelta;                // from the cursor to the point that works

 private:
    void StartMove(PointerEvent& event);
    void StopMove(PointerEvent* event);

    Vec2 _dragBegan, _fromFinger;  // the second one leads from the finger to the cursor
    bool _move = false, _beginDrag = false;
    bool _scrollsList = false;  // this drag scrolls the list to its end
    Ref<ScrollRect> _scrollArea;
    Ref<ScrollEvents> _scrollEvents;
    Ref<class DraggedElement> _cursor;  // that it hangs on
    Vec2 _pointer, _lastMousePos;
};

// What hangs at the finger while a cell is dragged; one for the farm.
class DraggedElement final : public Component {
 public:
    Ref<Image> Icon;
    Ref<UIEffect> Effect;
    Ref<Object> CounterPanel;
    Ref<Label> CounterText;

    static DraggedElement* Instance();  // null outside the farm scene
    void StartSickleAnimation();
    void Awake() override;

 private:
    Ref<Tween> _sicleAnim;
};
