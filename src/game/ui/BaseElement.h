#pragma once

#include "engine/Names.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Templates.h"

// A cell of a list or panel. It makes four gestures of what the pointer does: click, short tap, long tap and the end of a tap. A
// finger taps by pressing, a mouse by resting on the cell; who clicks has chosen and is told nothing more.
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
    void RotateBlink(float delay);  // shakes the cell to draw the eye
    virtual void ResetElement() {}  // ends whatever it is doing

    virtual void OnClick() {}
    virtual void OnShortTap() {}
    virtual void OnLongTap() {}
    virtual void OnTapEnd();  // ends what was told about the cell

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
    void TellAWhile(float seconds = 3);  // what a short tap tells: for a click that does nothing else
    void ForgetPress();                  // the cell shows something else now, which nobody has chosen: no click follows
    static bool ByTouch();

    bool _wantsShortTap = true, _wantsLongTap = true;
    bool _pointerDown = false;
    bool _animateIconWithTooltip = true;

 private:
    void Animate();
    double _longTapTimer = -1, _shortTapTimer = -1;  // game time at which it fires
    bool _shortTapped = false, _longTapped = false;
    bool _isPressed = false;  // what it shows now, not what it showed before
    Vec2 _downPos;
};
