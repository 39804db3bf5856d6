#pragma once

#include "engine/ui/Button.h"

// One of several texts, chosen from a list that unfolds below it.
class Dropdown final : public Selectable, public IPointerClick {
 public:
    Signal<int> OnValueChanged;
    std::vector<std::string> Options;
    Ref<Object> List;                        // hidden while folded; its first child is the pattern of a row
    Ref<class Label> Caption;

    int Value() const { return _value; }
    void SetValue(int index, bool tell = true);
    void Unfold();
    void Fold();
    void Start() override;
    void OnPointerClick(PointerEvent& event) override;

 private:
    int _value = 0;
};
