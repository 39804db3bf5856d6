#include "game/production/ProduceBehaviour.h"

#include <algorithm>

#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Vibration.h"
#include "game/core/events/ProductionEvents.h"
#include "game/map/ActionPanel.h"
#include "game/map/BehaviourTable.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/production/PanelSlots.h"
#include "game/production/SlotUtils.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/UIUtils.h"
#include "records/Slots.h"
#include "records/static/Farm.h"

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
    const std::int64_t now = GameClock::Now();
    bool works = false;
    for (std::size_t i = 0; i < Building.Slots.size(); ++i) {  // by index: a listener may change the list
        const Slot slot = Building.Slots[i];
        const bool runs = SlotUtils::InProgress(*slot, now);
        works = works || runs;
        bool& told = _told.try_emplace(slot->Id, !runs).first->second;
        if (std::exchange(told, runs) != runs) EventManager::TriggerEvent(E_StartStopProduce{Building, slot});
    }
    if (auto* look = View().Get<ProduceView>()) works ? look->ProduceStart() : look->ProduceStop();
}

void ProduceBehaviour::UpdateProduceAlerts() {
    if (!_alert) return;
    const std::int64_t now = GameClock::Now();
    std::vector<ProduceAlert::Goods> ready;
    for (const Slot& slot : Building.Slots) {
        if (slot->NetworkWait || !SlotUtils::IsComplete(*slot, now)) continue;
        const auto same = std::ranges::find(ready, slot->Pid, &ProduceAlert::Goods::Product);
        if (_countsBubbles && same != ready.end())
            ++same->Count;
        else
            ready.push_back(
                {slot->Pid, 1, Session::OnFriendFarm() ? Callback<>() : Alive(this, [this, slot] { CollectSlot(slot); })});
    }
    _alert->Show(std::move(ready));
}

// ---- taps

void ProduceBehaviour::Activate() {
    Select();
    Windows::CloseAll();
    if (IsUpcoming(*StaticData())) return ShowText(LocalizeManager::Get("content.upcoming"));
    if (const Slot ready = BuildingUtils::GetFirstCompleteSlot(Building); ready && CollectSlot(ready)) return;
    Offer(nullptr);
    StayInView(Zoom::Near);
}

void ProduceBehaviour::Click(const ProductData* product) {
    Select();
    Windows::CloseAll();
    Offer(product);
    CenterCamOnMe(Zoom::Near);
}

void ProduceBehaviour::Offer(const ProductData* product) {
    if (auto* slots = PanelSystem::Get<PanelSlots>()) slots->Activate(Building);
    ActionPanel::Show(Building, product ? std::string_view(product->Id) : std::string_view());
}

// ---- produce

void ProduceBehaviour::RunProduce(const ProductData& product) {
    const Slot slot = BuildingUtils::GetFirstFreeSlot(&Building);
    if (!slot && PanelSystem::Has<PanelSlots>()) PanelSystem::Get<PanelSlots>()->TellAllBusy();
    if (!slot || SlotUtils::MayProduce(MyFarm(), *slot, *Building.DynamicData, product)) return;
    const Callback<> update = Alive(this, [this] { OneSecondUpdate(); });
    const auto begun = [update] {
        UIUtils::PlayOneShot("mill");
        update();
    };
    ProjectUtils::IsSpentLastProduct(product.Prices, Alive(this, [this, &product, slot, update, begun](bool goOn) {
                                         if (goOn) SlotUtils::Produce(slot, Building, product.Id, update, begun);
                                     }));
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
    const bool asked = SlotUtils::Collect(slot, Building, Alive(this, [this] { UpdateProduceAlerts(); })) != nullptr;
    UpdateProduceAlerts();
    return asked;
}

// ---- cancel, make it quicker

void ProduceBehaviour::ProduceCancel(const Slot& slot, Vec3 position) {
    if (!slot || slot->NetworkWait || SlotUtils::MayCancel(MyFarm(), *slot, *Building.DynamicData)) return;
    // If every earlier job waits for the server's answer, this one may be about to begin and can't be cancelled.
    const auto waitsBehind = [&](const Slot& one) {
        return SlotUtils::InProgress(*one) && one->StartTime < slot->StartTime && !one->NetworkWait;
    };
    if (std::none_of(Building.Slots.begin(), Building.Slots.end(), waitsBehind)) return;
    SlotUtils::Cancel(slot, Building, position, Alive(this, [this] { OneSecondUpdate(); }));
}

void ProduceBehaviour::AxelerateSlot(const Slot& slot, bool useTicket) {
    if (!slot || SlotUtils::IsEmpty(*slot) || !SlotUtils::InProgress(*slot)) return;
    SlotUtils::Accelerate(slot, Building, Alive(this, [this] { OneSecondUpdate(); }), useTicket);
}

void ProduceBehaviour::AdvAxelerate(const Slot& slot, Callback<> ended) {
    if (!slot || SlotUtils::IsEmpty(*slot)) return ended();
    const auto done = [this, ended] {
        OneSecondUpdate();
        ended();
    };
    SlotUtils::AdvAxelerate(slot, Building, Alive(this, done));
}

// ---- one more slot

void ProduceBehaviour::BuySlot(Callback<> notBought) {
    if (std::exchange(_buying, true)) return notBought();
    const auto ended = [self = Ref(*this), notBought](const Outcome* outcome) {
        if (self) self->_buying = false;
        if (!outcome) return notBought();
        if (!self) return;
        EventManager::TriggerEvent(E_BuySlot{self->Building});
        self->OneSecondUpdate();
    };
    if (!SlotUtils::Buy(Building, ended)) ended(nullptr);
}
