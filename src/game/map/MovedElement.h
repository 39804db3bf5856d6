#pragma once

#include "engine/Names.h"
#include "engine/ui/ScrollRect.h"
#include "game/ui/BaseElement.h"

class ScrollEvents;

// A cell of a list that can be dragged onto the farm, where it acts as a tool. A drag along the list scrolls the list.
class MovedElement : public BaseElement, public IBeginDrag, public IDrag, public IEndDrag {
 public:
    bool AnyAnglesDrag = false;  // a drag in any direction pulls the cell out; otherwise one along the list scrolls
    bool Moveable = true;
    bool HasWorked = false;  // the tool has done something since this drag began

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
    virtual void OnMove(Vec3 point) = 0;  // `point` in screen pixels; only called in frames in which the finger has moved
    virtual void OnDragMove(PointerEvent&) {}
    virtual void OnBeginMove(PointerEvent&) {}
    virtual void OnEndMove(PointerEvent* event) {}  // null when something other than the finger ended it
    void OnHidden() override;
    void HidePanels();  // after a tool was applied

    bool _descriptionMove = false;  // the description panel follows the finger
    Vec3 _toolDelta;                // from the cursor to the point at which the tool works

 private:
    void StartMove(PointerEvent& event);
    void StopMove(PointerEvent* event);

    Vec2 _dragBegan, _fromFinger;  // _fromFinger leads from the finger to the cursor
    bool _move = false, _beginDrag = false;
    bool _scrollsList = false;  // this drag scrolls the list until it ends
    Ref<ScrollRect> _scrollArea;
    Ref<ScrollEvents> _scrollEvents;
    Ref<class DraggedElement> _cursor;  // the cell's picture under the finger
    Vec2 _pointer, _lastMousePos;
};

// The picture under the finger while a cell is dragged. There is one for the whole farm.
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
