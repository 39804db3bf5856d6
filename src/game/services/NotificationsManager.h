#pragma once

#include "game/core/Singleton.h"

// Plans what the device tells the player while the game is closed.
class NotificationsManager final : public Singleton<NotificationsManager> {
 public:
    void Init();  // on every start
    void RequestPermission();
    void CancelAllNotification();
    bool PermissionGranted() const { return _permissionGranted; }

 private:
    bool _inited = false, _permissionGranted = false;
};
