#pragma once

#include "base/Signal.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"

// Base of what the player may use: buttons, sliders, toggles. Not while it or a group above it is not interactable.
class Selectable : public Component {
 public:
    bool Interactable = true;
    bool MayUse() const;
};

class Button final : public Selectable, public IPointerClick {
 public:
    Signal<> OnClick;

    void OnPointerClick(PointerEvent& event) override;
    void Click();                            // as if tapped
};

// On or off. The objects show its state; of a group at most one is on.
class Toggle final : public Selectable, public IPointerClick {
 public:
    Signal<bool> OnValueChanged;
    Ref<Object> ShownOn, ShownOff;           // what shows only while it is on, only while it is off
    Ref<class ToggleGroup> Group;

    bool IsOn() const { return _on; }
    void SetOn(bool on, bool tell = true);
    void Awake() override;
    void OnPointerClick(PointerEvent& event) override;

 private:
    bool _on = false;
};

// Toggles below it of which one is on.
class ToggleGroup final : public Component {
 public:
    bool MayBeNone = false;
};

// A row of tabs: the toggles below it, in order, and the pages that belong to them. The page of the chosen one shows.
class Tabs final : public Component {
 public:
    Signal<int> OnSelect;
    std::vector<Ref<Object>> Pages;          // may be empty

    int Selected() const { return _selected; }
    void Select(int index, bool tell = true);
    void Start() override;

 private:
    std::vector<Ref<Toggle>> _toggles;
    int _selected = 0;
};
