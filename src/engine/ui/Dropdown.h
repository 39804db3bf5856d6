#pragma once

#include <string>
#include <vector>

#include "engine/ui/Button.h"

inline namespace Engine {

// One of several texts, chosen from a list that unfolds over everything else. Its parts are called "Caption" and "List"; a row is
// made from the template that Row names and holds a label and a button.
class Dropdown final : public Selectable, public IPointerClick {
 public:
    Signal<int> OnValueChanged;
    std::string Row = "DropdownRow";

    void SetOptions(std::vector<std::string> options, int value = 0);
    int Value() const { return _value; }
    void SetValue(int index, bool tell = true);
    void Unfold();
    void Fold();

    void Awake() override;
    void Update() override;
    void OnDisable() override { Fold(); }
    void OnPointerClick(PointerEvent&) override { _unfolded ? Fold() : Unfold(); }

 private:
    std::vector<std::string> _options;
    int _value = 0;
    bool _unfolded = false;
    Ref<Object> _list;
    struct {
        Vec2 anchorMin, anchorMax, position, size;
    } _home;  // how the list lies below this object while it is folded
};

}  // namespace Engine
