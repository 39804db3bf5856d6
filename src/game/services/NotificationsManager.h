#pragma once

#include <ctime>
#include <optional>
#include <string_view>
#include <vector>

#include "game/core/Singleton.h"
#include "game/core/TickTimer.h"
#include "game/services/Reminders.h"
struct E_BuildingBuy;
struct E_GridGenerated;
struct E_OpenChest;
struct E_ProduceSlot;

// Schedules the notifications that the device shows while the game is closed: one for the end of some work, and some that
// invite the player to come back. They are scheduled again at the end of a frame in which something has changed. They are
// always about the player's own farm, even during a visit to a friend.
class NotificationsManager final : public Singleton<NotificationsManager> {
 public:
    void Init();  // on every start
    void RequestPermission();
    void CancelAllNotification();
    bool PermissionGranted() const { return _permissionGranted; }

    void Update() override { _timer.Tick(); }
    void LateUpdate() override;

 private:
    struct Planned {
        Reminders::Reminder Reminder;
        std::time_t Due = 0, At = 0;  // when it happens, and when the notification is shown
        std::int32_t Id = 0;          // of the device's notification
    };

    void OneSecondUpdate();

    void Activate(const E_GridGenerated& event);
    void OnOpenChest(const E_OpenChest& event);
    void OnExpeditionChangeState();
    void OnBuildingBuy(const E_BuildingBuy& event);
    void OnProduceSlot(const E_ProduceSlot& event);
    // OneSecondUpdate would notice both, too, but the player may close the game before.
    void OnSlotCancel() { _changed.Work = true; }
    void OnSlotAccelerate() { _changed.Work = true; }
    void OnLocalizeChange() { _changed.Everything = true; }
    void OnNameChange() { _changed.Everything = true; }  // the texts contain it
    // Work of this type has begun. Schedules again, unless a more important notification (a lower Order) is already scheduled.
    void Began(std::string_view type);
    bool Announces(std::string_view type) const { return _work && _work->Reminder.Kind.Type == type; }

    void PlanWork();
    void PlanInvitations();
    Planned Schedule(Reminders::Reminder reminder) const;

    bool _inited = false, _active = false, _permissionGranted = false;
    struct {
        bool Everything = false, Work = false;
    } _changed;
    std::vector<Reminders::Row> _kinds;  // the rows for work, sorted by Order, for the player's level when the farm was opened
    Reminders::Hours _hours{};
    std::optional<Planned> _work;
    std::vector<Planned> _invitations;
    TickTimer _timer{1000};
};
