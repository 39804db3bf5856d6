#pragma once

#include "engine/Component.h"
#include "engine/Routine.h"

// Asks the store for a newer game whenever the start-up wants to know, and lets it go on whatever the store says.
class Updater final : public Component {
 public:
    void Start() override;

 private:
    void CheckAppUpdate();
    Routine CheckForUpdate();
    bool _checkStarted = false;
};
