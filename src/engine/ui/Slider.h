#pragma once

#include "engine/ui/Button.h"

inline namespace Engine {

// A value between two limits, shown by a bar and, if the player may change it, by a handle.
class Slider final : public Selectable, public IPointerDown, public IDrag {
 public:
    Signal<float> OnValueChanged;
    float MinValue = 0, MaxValue = 1;
    bool WholeNumbers = false;
    Ref<RectTransform> Fill, Handle;  // children of these names; both move over the width of their parent

    float Value() const { return _value; }
    void SetValue(float value, bool notify = true);
    float Share() const { return MaxValue > MinValue ? (_value - MinValue) / (MaxValue - MinValue) : 0; }

    void Awake() override;
    void Start() override { Show(); }
    void OnPointerDown(PointerEvent& event) override { MoveTo(event); }
    void OnDrag(PointerEvent& event) override { MoveTo(event); }

 private:
    void MoveTo(const PointerEvent& event);
    void Show();
    float _value = 0;
};

}  // namespace Engine
