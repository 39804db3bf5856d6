#pragma once

#include "game/ui/Dialog.h"

class Building;

// Shows what the repair of a broken building costs, and begins it.
class DialogRepair final : public Dialog {
 public:
    Ref<::Building> Building;  // the one that it is about; null once its repair has begun

    void Activate(::Building& build);  // opens the window, or repairs at once if that is free
    void Repair();

    void Awake() override;
    void OnEnable() override;

 private:
    void Refresh();
};
