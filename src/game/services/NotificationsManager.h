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

// Plans what the device tells the player while the game is closed: the end of one piece of work, and calls to come back. It plans
// at the end of a frame in which something changed, also during a visit, and always for the own farm.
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
        std::time_t Due = 0, At = 0;  // when it is so, and when he may hear of it
        std::int32_t Id = 0;          // of the device's notification
    };

    void OneSecondUpdate();

    void Activate(const E_GridGenerated& event);
    void OnOpenChest(const E_OpenChest& event);
    void OnExpeditionChangeState();
    void OnBuildingBuy(const E_BuildingBuy& event);
    void OnProduceSlot(const E_ProduceSlot& event);
    // The player may close the game at once.
    void OnSlotCancel() { _changed.Work = true; }
    void OnSlotAccelerate() { _changed.Work = true; }
    void OnLocalizeChange() { _changed.Everything = true; }
    void OnNameChange() { _changed.Everything = true; }  // it stands in the texts
    // Work of the kind has begun: worth a new plan unless something of a higher rank is announced.
    void Began(std::string_view type);
    bool Announces(std::string_view type) const { return _work && _work->Reminder.Kind.Type == type; }

    void PlanWork();
    void PlanCallsBack();
    Planned Schedule(Reminders::Reminder reminder) const;

    bool _inited = false, _active = false, _permissionGranted = false;
    struct {
        bool Everything = false, Work = false;
    } _changed;
    std::vector<Reminders::Row> _kinds;  // of work, by rank, for the level at which the farm was opened
    Reminders::Hours _hours{};
    std::optional<Planned> _work;
    std::vector<Planned> _callsBack;
    TickTimer _timer{1000};
};
