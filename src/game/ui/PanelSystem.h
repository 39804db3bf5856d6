#pragma once

#include "game/ui/Panel.h"
#include "game/ui/WindowSystem.h"

// All panels of the farm scene. They stack in the order in which they were made, whatever their group; group 255 lies above all
// dialogs.
class PanelSystem final : public WindowSystemOf<PanelSystem, Panel> {
 public:
    Signal<Panel&> OnPanelOpen, OnPanelClose;

    int CountOpened() const override;  // closing ones count as well
    void Raise(BaseWindow& window, bool opened) override { (opened ? OnPanelOpen : OnPanelClose)(static_cast<Panel&>(window)); }

    void Awake() override {
        WindowSystemOf::Awake();
        MakeContainers("Panels", CanvasOrder::kPanels, CanvasOrder::kPanelsTop);
    }

 protected:
    const char* Kind() const override { return "Panel"; }
    bool SortsOnOpen() const override { return false; }
};

inline int PanelSystem::CountOpened() const {
    return int(std::count_if(_showed.begin(), _showed.end(), [](auto& window) { return window && window->Host().ActiveSelf(); }));
}
