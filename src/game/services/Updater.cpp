#include "game/services/Updater.h"

#include "base/Format.h"
#include "game/core/DebugX.h"
#include "game/core/EventManager.h"
#include "game/core/events/AppEvents.h"
#include "platform/AppUpdates.h"

void Updater::Start() { EventManager::AddListener<E_AppUpdateCheck, &Updater::CheckAppUpdate>(this); }

void Updater::CheckAppUpdate() {
    DebugX::Log("<b>Try check update!</b>");
    if (!_checkStarted) StartRoutine(*this, CheckForUpdate());
}

Routine Updater::CheckForUpdate() {
    _checkStarted = true;
    auto info = AppUpdates::GetInfo();
    co_await Done(info);
    if (!info->Success) {
        DebugX::LogWarning("Updater.CheckForUpdate error on getting update info");
    } else if (info->Is == AppUpdates::Availability::Available) {
        DebugX::Log(Format("<b>Update available. Game version in GPG: {0}</b>", info->Version));
        auto update = AppUpdates::StartUpdate(*info);
        co_await Done(update);
        DebugX::LogWarning("Updater.CheckForUpdate error in update process");  // a successful update would have ended the game
    } else if (info->Is == AppUpdates::Availability::InProgress) {
        DebugX::Log("<b>Update not required. (UpdateAvailability.DeveloperTriggeredUpdateInProgress)</b>");
    } else {
        DebugX::Log("<b>Update not required</b>");
    }
    _checkStarted = false;
    EventManager::TriggerEvent(E_AppUpdateResponse{});
}
