#pragma once

#include "base/Signal.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Templates.h"

inline namespace Engine {

// Base of buttons, sliders and the like. MayUse is false while it is inactive, or while it or a group above isn't Interactable.
class Selectable : public Component {
 public:
    bool Interactable = true;
    bool MayUse() const;
};

class Button final : public Selectable, public IPointerClick, public IFromTemplate {
 public:
    Signal<> OnClick;

    void Click();  // as if tapped
    void Read(const Attributes& attributes) override { _repeats = attributes.Flag("repeats"); }
    void OnPointerClick(PointerEvent&) override { Click(); }
    bool MayRepeat() const override { return _repeats; }

 private:
    bool _repeats = false;
};

// On or off. Its child "On" shows only while it is on, "Off" only while it is off.
class Toggle final : public Selectable, public IPointerClick {
 public:
    Signal<bool> OnValueChanged;

    bool IsOn() const { return _on; }
    void SetOn(bool on, bool notify = true);
    void Awake() override;
    void OnPointerClick(PointerEvent& event) override;

 private:
    void Show();
    Ref<Object> _shownOn, _shownOff;
    bool _on = false;
};

// Several toggles of which exactly one is on. If there are pages, only the selected toggle's page is active. After each change
// the object that the template names by content="..." fades in.
class Tabs final : public Component, public IFromTemplate {
 public:
    Signal<int> OnSelect;
    std::vector<Ref<Object>> Pages;  // in the order of the toggles; may be empty

    int Selected() const { return _selected; }
    void Select(int index, bool notify = true);
    void Read(const Attributes& attributes) override;
    void Awake() override;

 private:
    void FadeIn();
    std::string _content;
    std::vector<Toggle*> Toggles() const { return Host().AllInChildren<Toggle>(); }
    int _selected = 0;
};

}  // namespace Engine
