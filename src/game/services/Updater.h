#pragma once

#include "engine/Component.h"
#include "engine/Routine.h"

// Asks the store for a newer version of the game when E_AppUpdateCheck is raised during the start-up. E_AppUpdateResponse then
// lets the start-up go on, whatever the store has answered.
class Updater final : public Component {
 public:
    void Start() override;

 private:
    void CheckAppUpdate();
    Routine CheckForUpdate();
    bool _checkStarted = false;
};
