#include "game/services/NotificationsManager.h"

#include <algorithm>

#include "base/Clock.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/AppEvents.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/MineEvents.h"
#include "game/core/events/ProductionEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/map/Building.h"
#include "platform/Notifications.h"
#include "records/Player.h"
#include "records/Sea.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Slots.h"

namespace {

// Seconds. When a notification is due so soon and the game still runs, all are planned again: the player sees the event itself.
constexpr int kReplanAhead = 10;

}  // namespace

void NotificationsManager::Init() {
    EventManager::AddListener<&NotificationsManager::Activate>(this);
    EventManager::AddListener<&NotificationsManager::OnOpenChest>(this);
    EventManager::AddListener<E_ExpeditionChangeState, &NotificationsManager::OnExpeditionChangeState>(this);
    // E_ExpeditionChangeState comes only when the submarine dives. Before that the player may have closed the game.
    EventManager::AddListener<E_SubmarinePierStart, &NotificationsManager::OnExpeditionChangeState>(this);
    EventManager::AddListener<&NotificationsManager::OnBuildingBuy>(this);
    EventManager::AddListener<&NotificationsManager::OnProduceSlot>(this);
    EventManager::AddListener<E_SlotCancel, &NotificationsManager::OnSlotCancel>(this);
    EventManager::AddListener<E_SlotAccelerate, &NotificationsManager::OnSlotAccelerate>(this);
    EventManager::AddListener<E_LocalizeChange, &NotificationsManager::OnLocalizeChange>(this);
    EventManager::AddListener<E_NameChange, &NotificationsManager::OnNameChange>(this);
    if (std::exchange(_inited, true)) return;
    if (!_permissionGranted) RequestPermission();
    _timer.Add<&NotificationsManager::OneSecondUpdate>(this);
    _timer.Start();
}

void NotificationsManager::RequestPermission() {
    Notifications::RequestPermission(*this, [this](bool granted) {
        _permissionGranted = granted;
        DebugX::Log(granted ? "[NotificationsManager] Notification permission granted"
                            : "[NotificationsManager] Notification permission has not been received");
    });
}

void NotificationsManager::CancelAllNotification() {
    if (!_inited) return;
    Notifications::CancelAll();
    _work.reset();
    _invitations.clear();
}

// Runs whenever the farm starts: it may be another player's, or its work may have changed on another device. If the player
// gives the permission later, it counts from the next start.
void NotificationsManager::Activate(const E_GridGenerated& event) {
    const Farm farm = MyFarm();
    const auto& rows = farm.config.NotificationDatas;
    if (!event.OnStart || std::none_of(rows.begin(), rows.end(), [](const auto& row) { return row.Enabled; })) return;
    _kinds.clear();
    for (const auto& row : rows)
        if (row.Type != "retention" && row.Enabled && row.FromLevel <= farm.player.Level && farm.player.Level < row.ToLevel)
            _kinds.push_back(row);
    std::stable_sort(_kinds.begin(), _kinds.end(), [](const auto& a, const auto& b) { return a.Order < b.Order; });
    const auto hour = [](const char* key) { return ProjectUtils::GetConstInt(key); };
    _hours = {hour("notificationInterval1FromHour"), hour("notificationInterval1ToHour"), hour("notificationInterval2FromHour"),
              hour("notificationInterval2ToHour")};
    _active = _changed.Everything = _permissionGranted;
}

// ---- what changes the plan

void NotificationsManager::Began(std::string_view type) {
    const auto* row = Reminders::TryGetNotificationDataByType(MyFarm(), type);
    if (row && (!_work || _work->Reminder.Kind.Order >= row->Order)) _changed.Work = true;
}

void NotificationsManager::OnOpenChest(const E_OpenChest& event) {
    if (event.Building && Reminders::KindOfWork(*event.Building->StaticData) == "chest") Began("chest");
}

void NotificationsManager::OnExpeditionChangeState() {
    const auto& voyage = *MyFarm().player.Expedition;
    if (voyage.Timer && ProjectUtils::IsInProgress(*voyage.Timer, MyFarm().now))
        Began(voyage.Comeback ? "exped_return" : "exped_drift");
}

void NotificationsManager::OnBuildingBuy(const E_BuildingBuy& event) {
    const auto takesTime = [](const auto& price) { return price.Duration > 0; };
    if (std::ranges::any_of(event.Kind->Prices, takesTime)) Began("build");
}

void NotificationsManager::OnProduceSlot(const E_ProduceSlot& event) {
    const auto& product = *event.Product;
    if (product.ResourceType == "agriculture") {
        // Only crops that take longer than the Duration in the row for workshops get a notification.
        const auto produce = std::find_if(_kinds.begin(), _kinds.end(), [](const auto& row) { return row.Type == "produce"; });
        if (product.Duration > (produce == _kinds.end() ? 0 : produce->Duration)) Began("plants");
    } else if (product.ResourceType == "products" || product.ResourceType == "produce") {
        const bool endsBefore = Announces("produce") && event.Slot && SlotUtils::GetEndTime(*event.Slot) <= _work->Reminder.Ends;
        if (!endsBefore) Began("produce");
    }
}

// ---- the plan

void NotificationsManager::OneSecondUpdate() {
    const std::time_t soon = std::time_t(UtcSeconds()) + kReplanAhead;
    const auto isSoon = [soon](const Planned& one) { return one.Due < soon; };
    if ((_work && isSoon(*_work)) || std::any_of(_invitations.begin(), _invitations.end(), isSoon)) _changed.Everything = true;
    // Work may also end early, for example by a new level or by luck in the greenhouse.
    if (_work && !Reminders::Holds(MyFarm(), _work->Reminder)) _changed.Work = true;
}

void NotificationsManager::LateUpdate() {
    const Global* global = Global::Existing();
    if (!_active || (!_changed.Everything && !_changed.Work) || !global || !global->MyProfile) return;
    if (_changed.Everything) {
        CancelAllNotification();  // also those that the device still shows
        PlanWork();
        PlanInvitations();
    } else {
        PlanWork();
        // If an invitation to come back has the same time, it has to move.
        const auto meets = [this](const Planned& one) { return _work && one.At == _work->At; };
        if (std::any_of(_invitations.begin(), _invitations.end(), meets)) PlanInvitations();
    }
    _changed = {};
}

void NotificationsManager::PlanWork() {
    if (_work) Notifications::Cancel(_work->Id);
    _work.reset();
    if (auto reminder = Reminders::OfWork(MyFarm(), _kinds)) _work = Schedule(*std::move(reminder));
}

void NotificationsManager::PlanInvitations() {
    for (const Planned& one : _invitations) Notifications::Cancel(one.Id);
    _invitations.clear();
    for (auto& reminder : Reminders::OfAbsence(MyFarm())) _invitations.push_back(Schedule(std::move(reminder)));
}

// Schedules a notification. If another one has the same time, an invitation comes an hour later, or more hours if that is taken
// too.
NotificationsManager::Planned NotificationsManager::Schedule(Reminders::Reminder reminder) const {
    const std::time_t due = std::time_t(UtcSeconds()) + reminder.After;
    std::time_t at = Reminders::Allowed(due, _hours);
    const auto taken = [&at](const Planned& one) { return one.At == at; };
    const bool isInvitation = reminder.Kind.Type == "retention";
    while (isInvitation && ((_work && taken(*_work)) || std::any_of(_invitations.begin(), _invitations.end(), taken))) at += 3600;
    const std::int32_t id = Notifications::Schedule(LocalizeManager::Get("notif.header"), reminder.Text, at);
    return {std::move(reminder), due, at, id};
}
