#include "engine/ui/Slider.h"

inline namespace Engine {

void Slider::Awake() {
    if (Object* fill = Host().Find("Fill")) Fill = fill->Rect;
    if (Object* handle = Host().Find("Handle")) Handle = handle->Rect;
}

void Slider::SetValue(float value, bool notify) {
    value = std::clamp(value, MinValue, std::max(MinValue, MaxValue));
    if (WholeNumbers) value = std::round(value);
    bool changes = value != _value;
    _value = value;
    Show();
    if (notify && changes) OnValueChanged(_value);
}

void Slider::MoveTo(const PointerEvent& event) {
    RectTransform* track = Handle ? Handle->Parent() : nullptr;
    if (!track || !MayUse() || track->Width() <= 0) return;
    SetValue(MinValue + (MaxValue - MinValue) * (track->ToLocal(event.Position).x - track->Local().x) / track->Width());
}

void Slider::Show() {
    float share = Share();
    if (Fill) {
        Fill->Set({0, 0}, {share, 1}, Fill->Pivot(), Fill->AnchoredPosition(), Fill->SizeDelta());
        Fill->Host().SetActive(share > 0);
    }
    if (Handle) Handle->Set({share, 0.5f}, {share, 0.5f}, {0.5f, 0.5f}, {0, 0}, Handle->Size());
}

}  // namespace Engine
