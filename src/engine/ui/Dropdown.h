#pragma once

#include <string>
#include <vector>

#include "engine/ui/Button.h"

inline namespace Engine {

// Lets the player choose one of several texts from a list that opens above everything else. Needs the children "Caption", a
// label, and "List". Each row of the list is made from the template Row, which contains a label and a button.
class Dropdown final : public Selectable, public IPointerClick {
 public:
    Signal<int> OnValueChanged;
    std::string Row = "DropdownRow";

    void SetOptions(std::vector<std::string> options, int value = 0);
    int Value() const { return _value; }
    void SetValue(int index, bool notify = true);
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
    } _home;  // the closed list's place, as a child of this object
};

}  // namespace Engine
