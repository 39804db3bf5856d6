#include "game/production/SlotUtils.h"

#include "game/core/EventManager.h"
#include "game/core/FlyingGoods.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ProductionEvents.h"
#include "game/map/BuildingView.h"
#include "game/net/Operation.h"
#include "records/Slots.h"
#include "records/requests/Production.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Inventory.h"

namespace SlotUtils {

// ---- rules

bool InProgress(const Slot& slot) { return InProgress(slot, GameClock::Now()); }
bool IsComplete(const Slot& slot) { return IsComplete(slot, GameClock::Now()); }
bool CanProduceCancel(const Slot& slot) { return CanProduceCancel(FarmOnScreen(), slot); }
std::int64_t GetTimeLeft(const Slot& slot) { return GetTimeLeft(FarmOnScreen(), slot); }
float GetProgressInverted(const Slot& slot) { return GetProgressInverted(FarmOnScreen(), slot); }
Consum GetSkipPrice(const ::Building& building, const Slot& slot) {
    return {"ruby", GetSkipPrice(FarmOnScreen(), *building.DynamicData, slot)};
}

SlotPtr GetFirstProduceSlot(const ::Building& building) {
    SlotPtr first;
    for (const SlotPtr& slot : building.Slots)
        if (InProgress(*slot) && (!first || slot->StartTime < first->StartTime)) first = slot;
    return first;
}

Vec3 GetCenter(const ::Building& building) { return building.View.Host().WorldPosition() + building.View.CenterObject; }

Consums GetHarvest(const Net::Static::ProductData& product) {
    Consums goods = ProjectUtils::GetRewards(MyFarm(), product.Rewards);
    std::erase_if(goods, [&](const Consum& one) { return one.Type != product.Id; });
    return goods;
}

void Reset(const SlotPtr& slot) {
    Reset(*slot);
    EventManager::TriggerEvent(E_ResetSlot{slot->Id});
}

// ---- actions

std::shared_ptr<Acting> Produce(const SlotPtr& slot, ::Building& building, std::string_view pid, Ended ended, Callback<> sent) {
    const auto* product = MyFarm().config.FindProduct(pid);
    const auto started = [building = Ref(building), product, slot, ended](const Outcome* outcome) {
        ended(outcome);
        if (outcome) EventManager::TriggerEvent(E_ProduceSlot{building, product, slot});
    };
    return Act(Requests::SlotsProduce{slot->Id, std::string(pid)},
               {.From = GetCenter(building), .Ahead = true, .Sent = std::move(sent)}, started);
}

std::shared_ptr<Acting> Collect(const SlotPtr& slot, ::Building& building, Ended ended) {
    return Act(Requests::SlotsCollect{slot->Id}, {.From = GetCenter(building), .Ahead = true, .CanDropLuckyCoin = true},
               std::move(ended));
}

std::shared_ptr<Acting> Fertilize(const SlotPtr& slot, ::Building& building, Ended ended, Callback<> sent) {
    return Act(Requests::SlotsFertilize{slot->Id}, {.From = GetCenter(building), .Ahead = true, .Sent = std::move(sent)},
               std::move(ended));
}

void Cancel(const SlotPtr& slot, ::Building& building, Vec3 position, Ended ended) {
    const auto* product = MyFarm().config.FindProduct(slot->Pid);
    if (product && !ProjectUtils::CheckIsCanGet(product->Prices)) return;
    Act(Requests::SlotsCancel{slot->Id}, {.From = position, .IsUI = true},
        [building = Ref(building), ended](const Outcome* outcome) {
            if (outcome) EventManager::TriggerEvent(E_SlotCancel{building});
            ended(outcome);
        });
}

void Accelerate(const SlotPtr& slot, ::Building& building, Callback<bool> ended, bool useTicket) {
    const Skip skip = GetSkip(MyFarm(), *building.DynamicData, *slot, useTicket);
    if (useTicket && !ProjectUtils::CheckIsCanBuy(skip.Price)) return;  // tickets can't be bought
    const auto done = [building = Ref(building), ended](const Outcome* outcome) {
        if (outcome) EventManager::TriggerEvent(E_SlotAccelerate{building});
        ended(outcome != nullptr);
    };
    if (!Act(Requests::SlotsAccelerate{slot->Id, skip.Seconds, useTicket}, {.From = GetCenter(building), .PayLater = true}, done))
        ended(false);
}

void AdvAxelerate(const SlotPtr& slot, ::Building& building, Callback<bool> ended) {
    const auto done = [building = Ref(building), ended](const Outcome* outcome) {
        EventManager::TriggerEvent(E_SlotAccelerate{building});  // also after a refusal, so that listeners show the real state
        ended(outcome != nullptr);
    };
    if (!Act(Requests::SlotsAdvAccelerate{slot->Id}, {.From = GetCenter(building)}, done)) ended(false);
}

std::shared_ptr<Acting> Buy(::Building& building, Ended ended, std::optional<std::int64_t> before) {
    return Act(Requests::SlotsBuy{building.Id(), before}, {.From = GetCenter(building)},
               [building = Ref(building), ended](const Outcome* outcome) {
                   if (building && outcome) building->CollectSlots();
                   ended(outcome);
               });
}

}  // namespace SlotUtils
