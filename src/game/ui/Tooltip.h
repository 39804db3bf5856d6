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
        OnStartHide.Listen(*this, [this] { _owner = nullptr, _owned = false; });
    }
    bool TellsAbout(const Object& cell) const { return _owner && _owner.Get() == &cell; }
    // Ends what is told about the cell; what another one tells meanwhile stays.
    static void EndAbout(const Object& cell) {
        if (const PanelSystem* panels = PanelSystem::Here())
            for (const auto& panel : panels->Made())
                if (auto* tooltip = dynamic_cast<Tooltip*>(panel.Get()); tooltip && tooltip->TellsAbout(cell)) tooltip->Close();
    }
    void Update() override {
        if (_owned && (!_owner || !_owner->Active())) Close();
    }

 protected:
    // Ready to be placed.
    void OpenFor(Object& owner) {
        _owner = &owner;
        _owned = true;
        Open();
        UpdateLayout(Host());
    }

 private:
    Ref<Object> _owner;
    bool _owned = false;  // also when the owner is destroyed
};
