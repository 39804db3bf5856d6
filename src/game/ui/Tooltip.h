#pragma once

#include "engine/ui/Layout.h"
#include "game/ui/Panel.h"
#include "game/ui/PanelSystem.h"

// A panel that tells something beside a cell. Goes when the cell is no longer shown.
class Tooltip : public Panel {
 public:
    void Awake() override {
        _group = 255;
        _animationTime = 0.15f;
        OnStartHide.Listen(*this, [this] { _owner = nullptr; });
    }
    bool TellsAbout(const Object& cell) const { return _owner && _owner.Get() == &cell; }
    void Update() override {
        if (_owner && !_owner->Active()) Close();
    }

 protected:
    // Ready to be placed.
    void OpenFor(Object& owner) {
        _owner = &owner;
        Open();
        UpdateLayout(Host());
    }

 private:
    Ref<Object> _owner;
};
