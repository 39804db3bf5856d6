#include "game/mine/ChestBehaviour.h"

#include "engine/draw/Collider.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/Vibration.h"
#include "game/core/events/MineEvents.h"
#include "game/map/Act.h"
#include "game/map/ActionPanel.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/RegionGate.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/mine/ChestAnimator.h"
#include "game/production/PanelSlotProcess.h"
#include "game/production/SlotUtils.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "records/Errors.h"
#include "records/requests/Buildings.h"
#include "records/requests/Production.h"
#include "rules/Buildings.h"
#include "rules/Chests.h"

// ---- state

bool ChestBehaviour::AvailableForUse() const { return RegionGate::IsOwned(View().RegionId); }
bool ChestBehaviour::IsInProgress() const {
    const auto slot = Building.FirstSlot();
    return slot && SlotUtils::InProgress(*slot);
}
bool ChestBehaviour::IsComplete() const {
    const auto slot = Building.FirstSlot();
    return slot && SlotUtils::IsComplete(*slot);
}

void ChestBehaviour::Start() {
    UpdateProduceAlerts();
    OnEnable();
}

void ChestBehaviour::OnEnable() {
    auto* lid = ChestAnimator::Of(View());
    if (Building.IsRemoveNow) return;
    if (!IsComplete()) {
        if (lid) lid->SetStateStand();
        return;
    }
    _startPlayWait = true;
    if (lid) lid->PlayWait();
    if (!Session::OnFriendFarm()) EventManager::TriggerEvent(E_ChestUnlockComplete{Building.DynamicData});
}

void ChestBehaviour::OneSecondUpdate() {
    if (Session::OnFriendFarm()) return;
    _readyFor = IsComplete() && !_waitResponse && !Building.IsRemoveNow ? _readyFor + 1 : 0;
    UpdateProduceAlerts();
    if (!_startPlayWait && !_waitResponse && IsComplete()) OnEnable();
}

void ChestBehaviour::UpdateProduceAlerts() {
    const bool ready = _readyFor > 1;  // not at once: a chest that is opened with a key is gone by then
    const bool shown = (IsInProgress() || ready) && !Session::OnFriendFarm();
    if (!_produce_alert && shown) {
        _produce_alert = ProduceAlert::Make(AlertsView::Of(View()).AlertsContent.Get(), 1);
        _produce_alert->Get(0)->SetOnClickHandler([this] { Activate(); });
    }
    if (!_produce_alert) return;
    _produce_alert->Host().SetActive(shown);
    if (!shown || std::exchange(_tellsReady, ready) == ready) return;
    AlertItem& bubble = *_produce_alert->Get(0);
    bubble.SetIconSprite(Sprites::Get(ready ? "icons/gift" : "icons/clock")).AnimationEnable().Enable();
    if (auto* touch = bubble.Get<CircleCollider>()) touch->SetEnabled(ready);
}

void ChestBehaviour::SetWaitResponse(bool waits) {
    _waitResponse = waits;
    Spinner::ShowWaiting(View(), waits);
}

// ---- taps

void ChestBehaviour::Activate() {
    if (_waitResponse || Building.IsRemoveNow) return;
    Windows::CloseAll();
    Deselect();
    if (auto* lid = ChestAnimator::Of(View()); lid && !IsComplete()) lid->PlayOver();

    const RegionGate gate{.Region = View().RegionId, .Level = Buildings::NeededLevel(*StaticData())};
    if (!gate.Passes(View())) return;
    if (IsComplete()) {
        Vibration::VibrateShort();
        UIUtils::PlayOneShot("touch");  // the chest's own sound follows when its contents appear
        return Remove();
    }
    if (!IsInProgress())
        ActionPanel::Show(Building);
    else if (auto* process = PanelSystem::Get<PanelSlotProcess>())
        process->Activate(Building.FirstSlot(), Building);
    Select();
    StayInView();
}

// ---- the lock

void ChestBehaviour::Unlock(bool fast, Callback<> callbackOk) { fast ? UseKey(callbackOk) : PickLock(callbackOk); }

void ChestBehaviour::PickLock(const Callback<>& callbackOk) {
    const Refusal refusal = ChestUtils::MayUnlock(MyFarm(), *Building.DynamicData, false);
    if (refusal.Code == ErrorConsts::Slots::OTHER_CHEST_IS_LOCK_PICKING) return DialogSystem::Open("DialogChestUnlockWarning");
    if (!refusal && !_waitResponse) Ask(false, callbackOk);
}

// A key also works while the lock of another chest is being picked.
void ChestBehaviour::UseKey(const Callback<>& callbackOk) {
    if (!_waitResponse) Ask(true, callbackOk);
}

void ChestBehaviour::Ask(bool withKey, const Callback<>& opened) {
    const auto ended = [this, withKey, opened](const Outcome* outcome) {
        SetWaitResponse(false);
        if (!outcome) return;
        UpdateProduceAlerts();
        OnEnable();
        opened();
        EventManager::TriggerEvent(E_OpenChest{Building, withKey});
    };
    const auto asked = [this, withKey] {
        SetWaitResponse(true);
        if (withKey) StartRoutine(View(), TurnKey());
    };
    Act(Requests::SlotsOpenChest{Building.Id(), withKey}, {.From = SlotUtils::GetCenter(Building), .Sent = Alive(this, asked)},
        Alive(this, ended));
}

// After the key has turned, the chest opens without another tap.
Routine ChestBehaviour::TurnKey() {
    UIUtils::PlayOneShot("key");
    co_await Seconds(ChestKey(View()));
    co_await Until([this] { return !_waitResponse; });
    Remove();
}

// ---- skipping the time

void ChestBehaviour::Accelerated() {
    SetWaitResponse(false);
    if (IsSelected()) Windows::ClosePanels();
    UpdateProduceAlerts();
    OnEnable();
}

void ChestBehaviour::Axelerate() {
    if (!IsInProgress()) return;
    SetWaitResponse(true);
    SlotUtils::Accelerate(Building.FirstSlot(), Building, Alive(this, [this] { Accelerated(); }));
}

void ChestBehaviour::AdvAxelerate() {
    if (!IsInProgress()) return;
    SetWaitResponse(true);
    SlotUtils::AdvAxelerate(Building.FirstSlot(), Building, Alive(this, [this] { Accelerated(); }));
}

// ---- the contents

void ChestBehaviour::Remove() {
    if (_waitResponse || Building.IsRemoveNow || !AvailableForUse() || !BuildingUtils::GetFirstCompleteSlot(Building)) return;
    _readyFor = 0;
    UpdateProduceAlerts();  // hides the bubble, which would cover the contents
    StartRoutine(View(), Opening());
}

Routine ChestBehaviour::Opening() {
    _waitResponse = true;
    co_await Seconds(ChestShake(View()));
    _waitResponse = false;
    const How how{.From = SlotUtils::GetCenter(Building), .CanDropLuckyCoin = true, .Leaves = Building, .Stays = true};
    Act(Requests::BuildsRemoveChest{{.Bid = Building.Id(), .T = Building.Type()}}, how,
        Alive(this, [this](const Outcome* outcome) {
            if (outcome) Opened();
        }));
}

void ChestBehaviour::Opened() {
    if (auto* lid = ChestAnimator::Of(View())) lid->PlayOpen([lid] { lid->SetStateOpened(); });
    ChestBurst(View());
}
