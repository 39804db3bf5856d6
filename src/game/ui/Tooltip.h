#pragma once

#include "engine/ui/Layout.h"
#include "game/ui/Panel.h"
#include "game/ui/PanelSystem.h"

// A panel that describes a cell and stands beside it. It closes when the cell is no longer visible.
class Tooltip : public Panel {
 public:
    void Awake() override {
        _group = 255;
        _animationTime = 0.15f;
        OnStartHide.Listen(*this, [this] { _owner = nullptr, _owned = false; });
    }
    bool TellsAbout(const Object& cell) const { return _owner && _owner.Get() == &cell; }
    // Closes the tooltips about this cell, but not those about others.
    static void EndAbout(const Object& cell) {
        if (const PanelSystem* panels = PanelSystem::Here())
            for (const auto& panel : panels->Made())
                if (auto* tooltip = dynamic_cast<Tooltip*>(panel.Get()); tooltip && tooltip->TellsAbout(cell)) tooltip->Close();
    }
    void Update() override {
        if (_owned && (!_owner || !_owner->Active())) Close();
    }

 protected:
    // Opens the panel with its layout up to date, so that it can be placed.
    void OpenFor(Object& owner) {
        _owner = &owner;
        _owned = true;
        Open();
        UpdateLayout(Host());
    }

 private:
    Ref<Object> _owner;
    bool _owned = false;  // stays true when the owner is destroyed
};
