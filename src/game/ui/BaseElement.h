#pragma once

#include "engine/Names.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Templates.h"

// A cell of a list or panel. It turns pointer events into four gestures: click, short tap, long tap and end of a tap. With a
// finger a tap begins when it presses the cell; with a mouse, when the pointer rests on it. A click ends the waiting for a
// short or long tap.
class BaseElement : public Component,
                    public IPointerClick,
                    public IPointerEnter,
                    public IPointerExit,
                    public IPointerDown,
                    public IPointerUp {
 public:
    // Children of these names; each may be missing.
    Ref<Image> Icon;
    Ref<Object> Catalyst;
    Ref<Label> TextCount;
    Ref<UIEffect> Effect;  // on the cell itself

    void Init(bool isShortTapEvent = true, bool isLongTapEvent = true);
    void AnimateIconWithTooltipSetActive(bool active) { _animateIconWithTooltip = active; }
    void RotateBlink(float delay);  // shakes the cell after `delay` seconds, to draw attention
    virtual void ResetElement() {}  // ends whatever it is doing

    virtual void OnClick() {}
    virtual void OnShortTap() {}
    virtual void OnLongTap() {}
    virtual void OnTapEnd();  // closes the tooltips about this cell

    void Awake() final { InitOnCreate(); }
    void Update() override;
    void OnDisable() override { OnHidden(); }
    void OnPointerClick(PointerEvent& event) final;
    void OnPointerDown(PointerEvent& event) final;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

 protected:
    virtual void InitOnCreate();
    virtual void OnHidden();
    virtual void CloseTooltip();
    void OpenTooltip();
    void TellAWhile(float seconds = 3);  // OnShortTap for some seconds: for cells whose click does nothing else
    void ForgetPress();                  // call it when the cell gets other contents during a press: no click follows
    static bool ByTouch();

    bool _wantsShortTap = true, _wantsLongTap = true;
    bool _pointerDown = false;
    bool _animateIconWithTooltip = true;

 private:
    void Animate();
    double _longTapTimer = -1, _shortTapTimer = -1;  // game time at which it fires
    bool _shortTapped = false, _longTapped = false;
    bool _isPressed = false;  // pressed, and ForgetPress has not been called since
    Vec2 _downPos;
};
