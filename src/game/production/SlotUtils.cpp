#include "game/production/SlotUtils.h"

#include "base/Lookup.h"
#include "game/core/EventManager.h"
#include "game/core/FlyingGoods.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TaskUtils.h"
#include "game/core/events/ProductionEvents.h"
#include "game/map/BuildingView.h"
#include "game/net/Operation.h"
#include "game/production/Report.h"
#include "game/ui/UIUtils.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/requests/Production.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Inventory.h"

namespace SlotUtils {

using ProjectUtils::CallbackCheck;
using Consum = Net::AuthResponse::Consum;

namespace {

// What an action needs again when the server has answered. The farm is then seen as it was when it was asked: so both sides count
// from the same second, however long the answer took.
struct Work {
    SlotPtr slot;
    Ref<::Building> building;
    std::shared_ptr<Build> build;
    std::shared_ptr<const Net::Static::Static> config = Global::Instance()->Static;
    std::int64_t asked = MyFarm().now;
    Vec3 center;

    Work(const SlotPtr& slot, ::Building& building)
        : slot(slot), building(building), build(building.DynamicData), center(GetCenter(building)) {
        slot->NetworkWait = true;
    }
    OwnFarm At() const {
        OwnFarm farm = MyFarm();
        farm.now = asked;
        return farm;
    }
    // Then other actions may follow.
    void End() const { slot->NetworkWait = false; }
};

bool catalystWaits = false;  // for the server

Failure Refused(const Callback<bool>& ended) {
    return [ended](const OpError*) { ended(false); };
}
void Call(const Callback<>& call) {
    Guarded("callbackEnd", [&] { call(); });
}
void Call(const Callback<bool>& call, bool worked) {
    Guarded("callbackEnd", [&] { call(worked); });
}

// What refuses any action on a slot.
bool MayNotStart(const SlotPtr& slot, const Failure& failed) {
    return CallbackCheck(Global::Instance()->IsNeedReset, "90001", failed) || CallbackCheck(!slot, "128", failed) ||
           CallbackCheck(slot->NetworkWait, "90005", failed);
}

}  // namespace

// ---- rules

bool InProgress(const Slot& slot) { return InProgress(slot, Global::Instance()->Time()); }
bool IsComplete(const Slot& slot) { return IsComplete(slot, Global::Instance()->Time()); }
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

ProjectUtils::Consums GetHarvest(const Net::Static::ProductData& product) {
    ProjectUtils::Consums goods = ProjectUtils::GetRewards(MyFarm(), product.Rewards);
    std::erase_if(goods, [&](const Consum& one) { return one.Type != product.Id; });
    return goods;
}

SlotPtr Create(::Building& building) {
    OwnFarm farm = MyFarm();
    return building.Slots.emplace_back(Create(farm, building.Id()));
}

void Reset(const SlotPtr& slot) {
    Reset(*slot);
    EventManager::TriggerEvent(E_ResetSlot{slot->Id});
}

void Set(Slot& slot, const Slot& source) {
    const bool accelerate = slot.Accelerate, wait = slot.NetworkWait;
    const std::int64_t adverts = slot.AdvCounter;
    slot = source;
    slot.Accelerate = accelerate, slot.NetworkWait = wait, slot.AdvCounter = adverts;
}

// ---- actions

void Produce(const SlotPtr& slot, ::Building& building, std::string_view pid, Callback<> before, Callback<> end, Failure failed) {
    if (MayNotStart(slot, failed)) return;
    OwnFarm farm = MyFarm();
    const auto* product = farm.config.FindProduct(pid);
    if (CallbackCheck(!product, "127", failed)) return;

    const Slot idle = *slot;
    const bool paid = ProjectUtils::CheckIsCanBuy(farm, product->Prices);
    const Work work(slot, building);
    Produce(farm, *slot, *work.build, *product);
    Guarded("PreProduce", [&] { before(); });
    SendOperation(
        Requests::SlotsProduce{slot->Id, product->Id},
        [work, product, end](const std::string&) {
            TaskUtils::RemoveConsum(product->Prices, work.center);
            work.End();
            Call(end);
            EventManager::TriggerEvent(E_ProduceSlot{work.building, product, work.slot});
        },
        [work, product, idle, paid, failed](const OpError* error) {
            if (paid) ProjectUtils::AddConsum(product->Prices);
            *work.slot = idle;
            EventManager::TriggerEvent(E_ResetSlot{idle.Id});
            failed(error);
        });
}

void Collect(const SlotPtr& slot, ::Building& building, Vec3 position, Callback<> end, Failure failed) {
    if (MayNotStart(slot, failed)) return;
    if (const Refusal refusal = MayCollect(MyFarm(), *slot, *building.DynamicData)) {
        CallbackCheck(true, std::to_string(refusal.Code), failed);
        return;
    }
    const Work work(slot, building);
    SendOperation(
        Requests::SlotsCollect{slot->Id},
        [work, position, end](const std::string&) {
            TaskUtils::ProcessByType(TaskType::SLOTS_COLLECT, 1, position, false, std::string(work.slot->Pid));
            OwnFarm farm = work.At();
            Collect(farm, *work.slot, *work.build);
            EventManager::TriggerEvent(E_ResetSlot{work.slot->Id});
            Call(end);
            work.End();
        },
        [work, failed](const OpError* error) {
            Guarded("callbackFailEnd", [&] { failed(error); });
            work.End();
        });
}

void Cancel(const SlotPtr& slot, ::Building& building, Vec3 position, Callback<bool> ended) {
    const Failure refused = Refused(ended);
    if (MayNotStart(slot, refused) || CallbackCheck(!CanProduceCancel(MyFarm(), *slot), "160", refused)) return;
    const auto* product = MyFarm().config.FindProduct(slot->Pid);
    const ProjectUtils::Consums refund = product ? product->Prices : ProjectUtils::Consums();
    if (!ProjectUtils::CheckIsCanGet(refund)) return;

    const Work work(slot, building);
    SendOperation(
        Requests::SlotsCancel{slot->Id},
        [work, refund, position, ended](const std::string&) {
            AnimateReward(refund, position, true);
            TaskUtils::AddConsum(refund, work.center);
            OwnFarm farm = work.At();
            Cancel(farm, *work.slot);
            EventManager::TriggerEvent(E_ResetSlot{work.slot->Id});
            EventManager::TriggerEvent(E_SlotCancel{work.building});
            Call(ended, true);
            work.End();
        },
        [work, ended](const OpError*) {
            Call(ended, false);
            work.End();
        });
}

void Accelerate(const SlotPtr& slot, ::Building& building, Callback<bool> ended, bool useTicket) {
    const Failure refused = Refused(ended);
    if (MayNotStart(slot, refused) || CallbackCheck(building.Group().empty(), "building.StaticData.Group == null", refused) ||
        CallbackCheck(IsEmpty(*slot), "133", refused))
        return;
    const Skip skip = GetSkip(MyFarm(), *building.DynamicData, *slot, useTicket);
    if (CallbackCheck(building.Group() == "chest" && slot->Duration < skip.Seconds, "90005", refused)) return;
    if (!ProjectUtils::CheckIsCanBuy(skip.Price)) {
        if (!useTicket)
            UIUtils::UseDialogBuyItem(
                {skip.Price}, [ended](const auto&) { Call(ended, false); }, [ended] { Call(ended, false); });
        return;
    }

    const Work work(slot, building);
    const auto promised = ProjectUtils::AddWaitableOutgoingConsumPack({skip.Price});
    SendOperation(
        Requests::SlotsAccelerate{slot->Id, skip.Seconds, useTicket},
        [work, skip, promised, ended](const std::string&) {
            const bool site = work.config->FindBuild(work.build->Type)->Group == "site";
            ProjectUtils::RemoveWaitableConsumPack(promised);
            ProjectUtils::RemoveConsum(skip.Price);
            TaskUtils::RemoveConsum({skip.Price}, work.center);
            TaskUtils::ProcessByType(site ? TaskType::BUILDS_AXELERATE : TaskType::SLOTS_AXELERATE, 1, work.center);
            OwnFarm farm = work.At();
            Accelerate(farm, *work.slot, *work.build, skip.Seconds);
            Report(ActionType::spent, ActionGroup::produce, ActionName::speed_up, work.build->Type, {skip.Price});
            EventManager::TriggerEvent(E_SlotAccelerate{work.building});
            Call(ended, true);
            work.End();
        },
        [work, promised, ended](const OpError*) {
            ProjectUtils::RemoveWaitableConsumPack(promised);
            Call(ended, false);
            work.End();
        });
}

void AdvAxelerate(const SlotPtr& slot, ::Building& building, Callback<bool> ended) {
    const Failure refused = Refused(ended);
    if (CallbackCheck(catalystWaits, "90000", refused) || MayNotStart(slot, refused)) return;
    OwnFarm farm = MyFarm();
    if (const Refusal refusal = MayAdvAccelerate(farm, *slot, *building.DynamicData)) {
        CallbackCheck(true, std::to_string(refusal.Code), refused);
        return;
    }
    const Work work(slot, building);
    const ProjectUtils::AdvertCounters before = CountAdvAcceleration(farm, *work.build);
    SendOperation(
        Requests::SlotsAdvAccelerate{slot->Id},
        [work, ended](const std::string&) {
            OwnFarm farm = work.At();
            AdvAccelerate(farm, *work.slot, *work.build);
            Call(ended, true);
            work.End();
        },
        [work, before, ended](const OpError*) {
            OwnFarm farm = MyFarm();
            SetAdvCounters(farm, *work.build, before);
            EventManager::TriggerEvent(E_SlotAccelerate{work.building});
            Call(ended, false);
            work.End();
        });
}

void Fertilize(const SlotPtr& slot, ::Building& building, Vec3 position, Callback<> end, Failure failed) {
    if (MayNotStart(slot, failed) || CallbackCheck(IsEmpty(*slot), "133", failed) ||
        CallbackCheck(GetFertilizer(MyFarm().config, *building.DynamicData).empty(), "140", failed))
        return;
    const Work work(slot, building);
    SendOperation(
        Requests::SlotsFertilize{slot->Id},
        [work, position, end](const std::string&) {
            TaskUtils::ProcessByType(TaskType::SLOTS_FERTILIZE, 1, position);
            Call(end);
            work.End();
        },
        [work, failed](const OpError* error) {
            Guarded("callbackFailEnd", [&] { failed(error); });
            work.End();
        });
}

void Buy(::Building& building, Callback<> end, Failure failed) {
    if (CallbackCheck(Global::Instance()->IsNeedReset, "90001", failed)) return;
    SendOperation(Requests::SlotsBuy{building.Id()}, [end](const std::string&) { end(); }, std::move(failed));
}

void CollectNectar(const std::map<std::string, std::int64_t, std::less<>>& transactions, Callback<> end, Failure failed) {
    if (CallbackCheck(Global::Instance()->IsNeedReset, "90001", failed)) return;
    Requests::SlotsCollectNectar request;
    for (const auto& [slots, units] : transactions) request.Transactions[slots] = units;
    SendOperation(
        request,
        [request, end](const std::string&) {
            if (DebugX::LogsToEngine()) DebugX::Log("Hive collect nectar: " + ToJson(request));
            end();
        },
        [failed](const OpError* error) {
            if (error) DebugX::LogWarning("Hive error [" + std::to_string(error->Code) + " : " + error->Msg + "]");
            failed(error);
        });
}

void OpenChest(::Building& building, bool momentum, Callback<> end, Failure failed) {
    if (CallbackCheck(Global::Instance()->IsNeedReset, "90001", failed)) return;
    SendOperation(Requests::SlotsOpenChest{building.Id(), momentum}, [end](const std::string&) { end(); }, std::move(failed));
}

// ---- the catalyst

namespace {
Failure CatalystFails(const Failure& failed, std::function<void()> undo = {}) {
    return [failed, undo = std::move(undo)](const OpError* error) {
        catalystWaits = false;
        if (undo) undo();
        failed(error);
    };
}
}  // namespace

void RandAxel(const Consum& price, Vec3 position, Callback<> end, Failure failed) {
    if (CallbackCheck(catalystWaits, "90000", failed) || CallbackCheck(Global::Instance()->IsNeedReset, "90001", failed) ||
        CallbackCheck(!MyFarm().player.Service.AxelProducts.empty(), "161", failed))
        return;
    catalystWaits = true;
    const bool paid = ProjectUtils::RemoveConsum(price);
    const Failure back = CatalystFails(failed, [price, paid] {
        if (paid) ProjectUtils::AddConsum(price);
    });
    SendOperation(
        Requests::SlotsRandAxel{},
        [price, position, end, back](const std::string& reply) {
            std::vector<std::string> products;
            if (!FromJson(reply, products) || products.empty()) return back(nullptr);
            catalystWaits = false;
            auto& offer = MyFarm().player.Service.AxelProducts;
            offer.insert(offer.end(), products.begin(), products.end());
            TaskUtils::RemoveConsum({price}, position);
            EventManager::TriggerEvent(E_CatalystUpdate{});
            end();
        },
        back);
}

void SelectAxel(std::string_view pid, Callback<> end, Failure failed) {
    const auto& offer = MyFarm().player.Service.AxelProducts;
    if (CallbackCheck(catalystWaits, "90000", failed) || CallbackCheck(Global::Instance()->IsNeedReset, "90001", failed) ||
        CallbackCheck(offer.empty(), "162", failed) || CallbackCheck(!Contains(offer, pid), "163", failed))
        return;
    catalystWaits = true;
    const std::int64_t asked = MyFarm().now;
    SendOperation(
        Requests::SlotsSelectAxel{std::string(pid)},
        [pid = std::string(pid), asked, end](const std::string&) {
            catalystWaits = false;
            OwnFarm farm = MyFarm();
            farm.player.Axels[pid] = asked + ProjectUtils::GetConstLong(farm, "produceAxelDuration");
            farm.player.Service.AxelProducts.clear();
            EventManager::TriggerEvent(E_CatalystUpdate{});
            end();
        },
        CatalystFails(failed));
}

}  // namespace SlotUtils
