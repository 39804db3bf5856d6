#include "engine/ui/Button.h"

#include "engine/Tween.h"

inline namespace Engine {

bool Selectable::MayUse() const {
    if (!Interactable || !IsActiveAndEnabled()) return false;
    for (const RectTransform* rect = Host().Rect; rect; rect = rect->Parent())
        if (rect->Parts.group && !rect->Parts.group->Interactable) return false;
    return true;
}

void Button::Click() {
    if (MayUse()) OnClick();
}

void Toggle::Awake() {
    _shownOn = Host().Find("On");
    _shownOff = Host().Find("Off");
    Show();
}

void Toggle::OnPointerClick(PointerEvent&) {
    if (MayUse()) SetOn(!_on);
}

void Toggle::SetOn(bool on, bool notify) {
    if (on == _on) return;
    _on = on;
    Show();
    if (notify) OnValueChanged(on);
}

void Toggle::Show() {
    if (_shownOn) _shownOn->SetActive(_on);
    if (_shownOff) _shownOff->SetActive(!_on);
}

void Tabs::Read(const Attributes& attributes) { _content = attributes.Text("content"); }

void Tabs::Awake() {
    auto toggles = Toggles();
    for (std::size_t i = 0; i < toggles.size(); ++i)
        toggles[i]->OnValueChanged.Listen(*this, [this, i](bool) { Select(int(i)); });  // a tap on the selected one keeps it on
    Select(0, false);
}

void Tabs::Select(int index, bool notify) {
    auto toggles = Toggles();
    bool changes = index != _selected;
    _selected = index;
    for (std::size_t i = 0; i < toggles.size(); ++i) toggles[i]->SetOn(int(i) == index, false);
    for (std::size_t i = 0; i < Pages.size(); ++i)
        if (Pages[i]) Pages[i]->SetActive(int(i) == index);
    if (!notify || !changes) return;
    OnSelect(index);
    FadeIn();
}

void Tabs::FadeIn() {
    constexpr float kSeconds = 0.1f;
    Object* content = nullptr;
    for (const Object* above = Host().Parent(); above && !content && !_content.empty(); above = above->Parent())
        content = above->Find(_content);
    if (!content) return;
    CanvasGroup& group = content->GetOrAdd<CanvasGroup>();
    Tweens::Kill(group);
    ValueTo(group, 0, 1, kSeconds, [&group](float alpha) { group.Alpha = alpha; });
}

}  // namespace Engine
