#include "game/services/NotificationsManager.h"

#include "game/core/DebugX.h"
#include "platform/Notifications.h"

void NotificationsManager::Init() {
    if (!_permissionGranted) RequestPermission();
    _inited = true;
}

void NotificationsManager::RequestPermission() {
    Notifications::RequestPermission(*this, [this](bool granted) {
        _permissionGranted = granted;
        DebugX::Log(granted ? "[NotificationsManager] Notification permission granted"
                            : "[NotificationsManager] Notification permission has not been received");
    });
}

void NotificationsManager::CancelAllNotification() {
    if (_inited) Notifications::CancelAll();
}
