#include "game/production/ProduceBehaviour.h"

#include <algorithm>

#include "base/Lookup.h"
#include "game/core/EventManager.h"
#include "game/core/FlyingGoods.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TaskUtils.h"
#include "game/core/Vibration.h"
#include "game/core/events/ProductionEvents.h"
#include "game/map/ActionPanel.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/production/PanelSlots.h"
#include "game/production/SlotUtils.h"
#include "game/services/AnalyticsManager.h"
#include "game/services/Resources.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/UIUtils.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

using ProjectUtils::Consums;

// ---- what it shows

void ProduceBehaviour::Start() {
    const auto& kind = *StaticData();
    _countsBubbles = ProjectUtils::GetConstBool("produceBubbleNumberShow");
    AlertsView& alerts = AlertsView::Of(View());
    _alert = ProduceAlert::Make(alerts.AlertsContent.Get(), int(kind.StartSlots) + int(kind.SlotPrices.size()));
    OneSecondUpdate();
}

void ProduceBehaviour::OneSecondUpdate() {
    UpdateProduceAlerts();
    const std::int64_t now = Global::Instance()->Time();
    bool works = false;
    for (std::size_t i = 0; i < Building.Slots.size(); ++i) {  // a listener may change the list
        const Slot& slot = Building.Slots[i];
        const bool runs = SlotUtils::InProgress(*slot, now);
        works = works || runs;
        auto& known = runs ? _started : _stopped;
        if (Contains(known, slot->Id)) continue;
        known.push_back(slot->Id);
        std::erase(runs ? _stopped : _started, slot->Id);
        EventManager::TriggerEvent(E_StartStopProduce{Building, Slot(slot)});
    }
    if (auto* look = View().Get<ProduceView>()) works ? look->ProduceStart() : look->ProduceStop();
}

void ProduceBehaviour::UpdateProduceAlerts() {
    if (!_alert) return;
    const std::int64_t now = Global::Instance()->Time();
    int used = 0;
    std::vector<std::int64_t> counts;
    for (const Slot& slot : Building.Slots) {
        if (slot->NetworkWait || !SlotUtils::IsComplete(*slot, now)) continue;
        if (_countsBubbles) {
            int same = 0;
            while (same < used && _alert->Get(same) && _alert->Get(same)->Pid != slot->Pid) ++same;
            if (same < used) {
                if (_alert->Get(same)) _alert->Get(same)->SetCounter(++counts[std::size_t(same)]);
                continue;
            }
        }
        if (AlertItem* item = _alert->Get(used)) {
            if (item->Pid != slot->Pid)
                item->SetIconSprite(Sprites::Get(ProjectUtils::GetProductIconById(slot->Pid))).SetPID(slot->Pid);
            item->AnimationDisable().SetCounter(1).Enable();
            if (!Global::Instance()->IsFriendFarm) item->SetOnClickHandler(Alive(this, [this, slot] { CollectSlot(slot); }));
        }
        ++used;
        counts.push_back(1);
    }
    if (used > _alert->Count()) DebugX::LogError("Slots more than alert items!");
    _alert->Show(used);
}

// ---- taps

void ProduceBehaviour::Activate() {
    Select();
    Windows::CloseAll();
    if (IsUpcoming(*StaticData())) return ShowText(LocalizeManager::Get("content.upcoming"));
    if (const Slot ready = BuildingUtils::GetFirstCompleteSlot(Building); ready && CollectSlot(ready)) return;
    if (auto* slots = PanelSystem::Get<PanelSlots>()) slots->Activate(Building);
    ActionPanel::Show(Building);
    CenterCamOnMe(true, true);
}

void ProduceBehaviour::Click(const ProductData* product) {
    Select();
    Windows::CloseAll();
    CenterCamOnMe(true, true);
    ActionPanel::Show(Building, product ? std::string_view(product->Id) : std::string_view());
    if (auto* slots = PanelSystem::Get<PanelSlots>()) slots->Activate(Building);
}

// ---- produce

void ProduceBehaviour::RunProduce(const ProductData& product) {
    const Slot slot = BuildingUtils::GetFirstFreeSlot(&Building);
    if (!slot && PanelSystem::Has<PanelSlots>()) PanelSystem::Get<PanelSlots>()->TellAllBusy();
    if (!slot || SlotUtils::MayProduce(MyFarm(), *slot, *Building.DynamicData, product)) return;
    const Callback<> produce = Alive(this, [this, &product, slot] { Produce(product, slot); });
    const auto bought = [produce, &product, at = ReportedBuilding(Building), slot](const Consums& missing) {
        ReportBought(ActionGroup::buildings_produce, missing, {.Building = at, .Slot = *slot});
        ReportGained(ActionGroup::decor, ActionName::add_res, missing, {.Building = at, .Product = &product});
        produce();
    };
    ProjectUtils::IsSpentLastProduct(product.Prices, [produce, bought, &product](bool goOn) {
        if (!goOn) return;
        if (ProjectUtils::CheckIsCanBuy(product.Prices))
            produce();
        else
            UIUtils::UseDialogBuyItem(product.Prices, bought);
    });
}

void ProduceBehaviour::Produce(const ProductData& product, const Slot& slot) {
    if (!slot) return;
    UIUtils::PlayOneShot("mill");
    const Callback<> update = Alive(this, [this] { OneSecondUpdate(); });
    SlotUtils::Produce(slot, Building, product.Id,
                       [&product, at = ReportedBuilding(Building), slot, update](const Outcome* outcome) {
                           update();
                           if (!outcome) return;
                           const ResourceDetails work{.Building = at, .Slot = *slot};
                           ReportSpent(ActionGroup::buildings_produce, ActionName::produce_add_res, product.Prices, work);
                           ReportSpent(ActionGroup::decor, ActionName::produce, product.Prices, work);
                       });
    update();
}

// ---- collect

bool ProduceBehaviour::IsMine(const Slot& slot) const {
    return slot &&
           std::any_of(Building.Slots.begin(), Building.Slots.end(), [&](const Slot& mine) { return mine->Id == slot->Id; });
}

bool ProduceBehaviour::CollectSlot(const Slot& slot) {
    if (!IsMine(slot) || slot->NetworkWait || SlotUtils::IsEmpty(*slot)) return false;
    const auto* product = ProjectUtils::GetProductDataById(slot->Pid);
    const Consums goods = product ? SlotUtils::GetHarvest(*product) : Consums();
    if (!ProjectUtils::CheckIsCanGet(goods)) return false;

    Vibration::VibrateShort();
    const auto ended = [self = Ref(*this), at = ReportedBuilding(Building), work = ReportedSlot(*slot)](const Outcome* outcome) {
        if (self) self->UpdateProduceAlerts();
        if (outcome)
            ReportGained(ActionGroup::buildings_produce, ActionName::produce, outcome->Gained, {.Building = at, .Slot = work});
    };
    const bool asked = SlotUtils::Collect(slot, Building, ended) != nullptr;
    UpdateProduceAlerts();
    return asked;
}

// ---- cancel, make it quicker

void ProduceBehaviour::ProduceCancel(const Slot& slot, Vec3 position) {
    if (!slot || slot->NetworkWait || SlotUtils::MayCancel(MyFarm(), *slot, *Building.DynamicData)) return;
    // While all the work before it is being changed nobody knows whether this one begins.
    const auto waitsBehind = [&](const Slot& one) {
        return SlotUtils::InProgress(*one) && one->StartTime < slot->StartTime && !one->NetworkWait;
    };
    if (std::none_of(Building.Slots.begin(), Building.Slots.end(), waitsBehind)) return;
    const auto* product = ProjectUtils::GetProductDataById(slot->Pid);
    const auto ended = [this, product](const Outcome* cancelled) {
        OneSecondUpdate();
        if (!cancelled || !product) return;
        const auto& decor = Global::Instance()->AllDecorBuildIDs();
        const bool isDecor = Contains(decor, product->Id);
        ReportGained(isDecor ? ActionGroup::decor : ActionGroup::buildings_produce, ActionName::produce_cancel, product->Prices,
                     {.Building = Building, .Product = product});
    };
    SlotUtils::Cancel(slot, Building, position, Alive(this, ended));
}

void ProduceBehaviour::AxelerateSlot(const Slot& slot, bool useTicket) {
    if (!slot || SlotUtils::IsEmpty(*slot) || !SlotUtils::InProgress(*slot)) return;
    const auto ended = [this, price = SlotUtils::GetSkipPrice(Building, *slot), useTicket,
                        work = ReportedSlot(*slot)](bool paid) {
        OneSecondUpdate();
        if (paid && !useTicket)
            ReportSpent(ActionGroup::buildings_produce, ActionName::speed_up, {price}, {.Building = Building, .Slot = work});
    };
    SlotUtils::Accelerate(slot, Building, Alive(this, ended), useTicket);
}

void ProduceBehaviour::AdvAxelerate(const Slot& slot, Callback<> ended) {
    if (!slot || SlotUtils::IsEmpty(*slot)) return ended();
    const auto done = [this, slot, ended](bool) {
        OneSecondUpdate();
        auto* analytics = SlotUtils::IsComplete(*slot) ? AnalyticsManager::Instance() : nullptr;
        if (analytics)
            analytics->Advertising(ActionType::advertising, ActionGroup::building, ActionName::speed_up,
                                   AdvertisingStatus::finished, StaticData());
        ended();
    };
    SlotUtils::AdvAxelerate(slot, Building, Alive(this, done));
}

// ---- one more slot

void ProduceBehaviour::BuySlot(Callback<> notBought) {
    if (_buying) return notBought();
    const auto* price = SlotUtils::GetSlotPrice(MyFarm().config, *Building.DynamicData, std::int64_t(Building.Slots.size()));
    if (!price) return notBought();
    if (!ProjectUtils::CheckIsCanBuy(*price)) {
        UIUtils::UseDialogBuyItem({*price}, {});
        return notBought();
    }
    const auto ended = [self = Ref(*this), kind = StaticData(), at = ReportedBuilding(Building), price = *price,
                        notBought](const Outcome* outcome) {
        if (self) self->_buying = false;
        if (!outcome) return notBought();
        if (auto* analytics = AnalyticsManager::Instance())
            analytics->Events_Buildings(ActionType::add_slot, ActionGroup::building, *kind, self ? &self->Building : nullptr);
        ReportSpent(ActionGroup::buildings_build, ActionName::build_add_slot, {price},
                    {.Building = at, .Slot = *MyFarm().player.Slots.back()});
        if (!self) return;
        EventManager::TriggerEvent(E_BuySlot{self->Building});
        self->OneSecondUpdate();
    };
    _buying = SlotUtils::Buy(Building, ended) != nullptr;
    if (!_buying) notBought();
}
