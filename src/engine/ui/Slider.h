#pragma once

#include "engine/ui/Button.h"

class Image;

// A value between two ends, shown by a bar that fills and, when the player may change it, a handle. Without a handle it is a
// progress bar and takes no pointer.
class Slider final : public Selectable, public IPointerDown, public IDrag, public IBeginDrag {
 public:
    Signal<float> OnValueChanged;
    float MinValue = 0, MaxValue = 1;
    bool WholeNumbers = false;
    Ref<RectTransform> Fill, Handle;         // the fill grows over its parent's width, the handle moves along it

    float Value() const { return _value; }
    void SetValue(float value, bool tell = true);
    float Share() const { return MaxValue > MinValue ? (_value - MinValue) / (MaxValue - MinValue) : 0; }

    void Start() override { Show(); }
    void OnPointerDown(PointerEvent& event) override { Follow(event); }
    void OnBeginDrag(PointerEvent&) override {}
    void OnDrag(PointerEvent& event) override { Follow(event); }

 private:
    void Follow(PointerEvent& event);
    void Show();
    float _value = 0;
};
