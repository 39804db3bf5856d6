#pragma once

#include "engine/Component.h"
#include "engine/Routine.h"

// Asks the store for a newer version when the start-up wants to know. The start-up then goes on, whatever the store has
// answered.
class Updater final : public Component {
 public:
    void Start() override;

 private:
    void CheckAppUpdate();
    Routine CheckForUpdate();
    bool _checkStarted = false;
};
