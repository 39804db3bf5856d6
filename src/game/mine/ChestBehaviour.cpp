#include "game/mine/ChestBehaviour.h"

#include "engine/draw/Collider.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/TaskUtils.h"
#include "game/core/Vibration.h"
#include "game/core/events/MineEvents.h"
#include "game/map/Act.h"
#include "game/map/ActionPanel.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/RegionGate.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/mine/ChestAnimator.h"
#include "game/production/PanelSlotProcess.h"
#include "game/production/SlotUtils.h"
#include "game/services/AnalyticsManager.h"
#include "game/services/Resources.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/UIUtils.h"
#include "records/Errors.h"
#include "records/requests/Buildings.h"
#include "records/requests/Production.h"
#include "records/static/Farm.h"
#include "rules/Buildings.h"
#include "rules/Chests.h"
#include "rules/Constants.h"

using ChestUtils::kKey;
using ProjectUtils::Consums;

namespace {

constexpr auto kChest = ActionGroup::chest;

}  // namespace

// ---- how far it is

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
    if (!Global::Instance()->IsFriendFarm) EventManager::TriggerEvent(E_ChestUnlockComplete{Building.DynamicData});
}

void ChestBehaviour::OneSecondUpdate() {
    if (Global::Instance()->IsFriendFarm) return;
    UpdateProduceAlerts();
    if (!_startPlayWait && !_waitResponse && IsComplete()) OnEnable();
}

void ChestBehaviour::UpdateProduceAlerts() {
    const bool shown = IsInProgress() && !Global::Instance()->IsFriendFarm;
    if (!_produce_alert && shown) {
        _produce_alert = ProduceAlert::Make(AlertsView::Of(View()).AlertsContent.Get(), 1);
        AlertItem& bubble = *_produce_alert->Get(0);
        bubble.SetIconSprite(Sprites::Get("icons/clock")).AnimationEnable().Enable();
        if (auto* touch = bubble.Get<CircleCollider>()) touch->SetEnabled(false);
    }
    if (_produce_alert) _produce_alert->Host().SetActive(shown);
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

    const RegionGate gate{.Region = View().RegionId, .Level = ProjectUtils::NeededLevel(*StaticData())};
    if (!gate.Passes(View())) return;
    if (IsComplete()) {
        Vibration::VibrateShort();
        return Remove();
    }
    if (!IsInProgress())
        ActionPanel::Show(Building);
    else if (auto* process = PanelSystem::Get<PanelSlotProcess>())
        process->Activate(Building.FirstSlot(), Building);
    Select();
    CenterCamOnMe(false, true);
}

// ---- the lock

void ChestBehaviour::Unlock(bool fast, Callback<> callbackOk) { fast ? UseKey(callbackOk) : PickLock(callbackOk); }

void ChestBehaviour::PickLock(const Callback<>& callbackOk) {
    const Refusal refusal = ChestUtils::MayUnlock(MyFarm(), *Building.DynamicData, false);
    if (refusal.Code == ErrorConsts::Slots::OTHER_CHEST_IS_LOCK_PICKING) return DialogSystem::Open("DialogChestUnlockWarning");
    if (!refusal && !_waitResponse) Ask(false, callbackOk);
}

// It works also while another chest is being picked.
void ChestBehaviour::UseKey(const Callback<>& callbackOk) {
    if (_waitResponse || ChestUtils::MayUnlock(MyFarm(), *Building.DynamicData, true)) return;
    if (!ProjectUtils::CheckIsCanBuy(kKey)) return OfferKey(callbackOk);
    Ask(true, callbackOk);
}

void ChestBehaviour::OfferKey(const Callback<>& callbackOk) {
    const Ref<Game> game = Global::Instance()->Game;
    if (game && game->GameMode == GameMode::UseTool) {
        game->ResetToolMode();
        Windows::ClosePanels();
    }
    const auto bought = [this, callbackOk](const Consums&) {
        ReportBought(kChest, {kKey}, {.Building = Building});
        UseKey(callbackOk);
    };
    UIUtils::UseDialogBuyItem({kKey}, Alive(this, bought));
}

void ChestBehaviour::Ask(bool withKey, const Callback<>& opened) {
    const auto ended = [self = Ref(*this), at = ReportedBuilding(Building), withKey, opened](const Outcome* outcome) {
        if (outcome && withKey) ReportSpent(kChest, ActionName::chest_key, {kKey}, {.Building = at});
        if (!self) return;
        self->SetWaitResponse(false);
        if (!outcome) return;
        self->UpdateProduceAlerts();
        self->OnEnable();
        opened();
        EventManager::TriggerEvent(E_OpenChest{self->Building, withKey});
    };
    SetWaitResponse(Act(Requests::SlotsOpenChest{Building.Id(), withKey}, {.From = SlotUtils::GetCenter(Building)}, ended) !=
                    nullptr);
}

// ---- quicker

void ChestBehaviour::Quicker(std::function<void()> report) {
    SetWaitResponse(false);
    Windows::ClosePanels();
    UpdateProduceAlerts();
    OnEnable();
    if (IsComplete()) report();
}

void ChestBehaviour::Axelerate() {
    if (!IsInProgress()) return;
    const auto slot = Building.FirstSlot();
    SetWaitResponse(true);
    SlotUtils::Accelerate(slot, Building, Alive(this, [this, price = SlotUtils::GetSkipPrice(Building, *slot)](bool) {
                              Quicker([&] { ReportSpent(kChest, ActionName::speed_up, {price}, {.Building = Building}); });
                          }));
}

void ChestBehaviour::AdvAxelerate() {
    if (!IsInProgress()) return;
    SetWaitResponse(true);
    SlotUtils::AdvAxelerate(Building.FirstSlot(), Building, Alive(this, [this](bool) {
                                Quicker([this] {
                                    if (auto* analytics = AnalyticsManager::Instance())
                                        analytics->Advertising(ActionType::advertising, ActionGroup::speed_up,
                                                               ActionName::chest_open, AdvertisingStatus::finished, StaticData());
                                });
                            }));
}

// ---- the contents

void ChestBehaviour::Remove() {
    if (!AvailableForUse() || !BuildingUtils::GetFirstCompleteSlot(Building)) return;
    const How how{.From = SlotUtils::GetCenter(Building), .CanDropLuckyCoin = true, .Leaves = Building, .Stays = true};
    Act(Requests::BuildsRemoveChest{.Bid = Building.Id(), .T = Building.Type()}, how,
        [self = Ref(*this), at = ReportedBuilding(Building), held = Building.DynamicData->RemoveRewards](const Outcome* outcome) {
            if (!outcome) return;
            if (self) self->Opened();
            const Consums gained = ConsumEx::AddConsums(outcome->Gained, held);
            if (!gained.empty()) ReportGained(kChest, ActionName::chest_open, gained, {.Building = at});
            auto* analytics = AnalyticsManager::Instance();
            if (!analytics) return;
            const bool sunken = at.Kind.starts_with("sink_");
            analytics->Events_Chests(ChestActionType::open, ActionName::chest_open, at.Kind,
                                     sunken ? ChestType::underwater : ChestType::area,
                                     sunken ? ChestSource::submarine : ChestSource::area);
        });
}

void ChestBehaviour::Opened() {
    if (auto* lid = ChestAnimator::Of(View())) lid->PlayOpen([lid] { lid->SetStateOpened(); });
    ChestBurst(View());
}
