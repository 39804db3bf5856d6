#pragma once

#include "game/ui/Dialog.h"

class Building;

// Asks for what the repair of a broken building takes.
class DialogRepair final : public Dialog {
 public:
    Ref<::Building> Building;  // the one that it is about; null once its repair has begun

    void Activate(::Building& build);  // repairs at once where that costs nothing
    void Repair();

    void Awake() override;
    void OnEnable() override;

 private:
    void Refresh();
};
