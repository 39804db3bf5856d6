#pragma once

#include "game/ui/Panel.h"
#include "game/ui/WindowSystem.h"

// All panels of the farm scene. One that was created later lies above the others, whatever their group; only group 255 lies
// above all dialogs.
class PanelSystem final : public WindowSystemOf<PanelSystem, Panel> {
 public:
    Signal<Panel&> OnPanelOpen, OnPanelClose;

    int CountOpened() const override;  // closing ones count as well
    void Raise(BaseWindow& window, bool opened) override { (opened ? OnPanelOpen : OnPanelClose)(static_cast<Panel&>(window)); }

    void Awake() override;

 protected:
    const char* Kind() const override { return "Panel"; }
    bool SortsOnOpen() const override { return false; }
};

extern template class Sceneton<PanelSystem>;
