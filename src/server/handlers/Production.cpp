#include "records/requests/Production.h"
#include "records/Buildings.h"

#include <algorithm>

#include "records/requests/Buildings.h"
#include "records/static/Farm.h"
#include "rules/Buffs.h"
#include "rules/Buildings.h"
#include "rules/Inventory.h"
#include "rules/Replacement.h"
#include "rules/Rewards.h"
#include "rules/Slots.h"
#include "rules/TaskType.h"
#include "rules/Tasks.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

using namespace ProjectUtils;
using Consums = std::vector<Net::AuthResponse::Consum>;

// A slot and the building it belongs to.
struct Place {
    std::shared_ptr<SlotUtils::Slot> slot;
    std::shared_ptr<SlotUtils::Build> build;

    Place(Net::AuthResponse::Player& player, std::int64_t sid) : slot(SlotUtils::Find(player, sid)) {
        if (slot) build = FindBuild(player, slot->Bid);
    }
    explicit operator bool() const { return slot && build; }
};

Refusal Produce(Call& call, const Requests::SlotsProduce& request) {
    OwnFarm& farm = call.farm;
    const Place place(farm.player, request.Sid);
    if (!place) return ErrorConsts::Slots::SLOT_NOT_EXISTS;
    const auto* product = farm.config.FindProduct(request.Pid);
    if (!product) return ErrorConsts::Slots::INCORRECT_SLOT_PRODUCT;
    if (Refusal refusal = SlotUtils::MayProduce(farm, *place.slot, *place.build, *product)) return refusal;
    if (!CheckIsCanBuy(farm, product->Prices)) return ErrorConsts::NOT_ENOUGH;
    SlotUtils::Produce(farm, *place.slot, *place.build, *product);
    TaskUtils::RemoveConsum(farm, product->Prices);
    return {};
}

Refusal Collect(Call& call, const Requests::SlotsCollect& request) {
    OwnFarm& farm = call.farm;
    const Place place(farm.player, request.Sid);
    if (!place) return ErrorConsts::Slots::SLOT_NOT_EXISTS;
    if (Refusal refusal = SlotUtils::MayCollect(ABitLater(farm), *place.slot, *place.build)) return refusal;
    const std::string pid = place.slot->Pid;
    const std::int64_t bonus = SlotUtils::GetFertilizedBonus(farm, *place.slot, *place.build);
    const auto* product = farm.config.FindProduct(pid);
    const Consums harvest = product ? GetRewards(farm, product->Rewards) : Consums();
    farm.effects.Progress(farm, TaskType::SLOTS_COLLECT, 1, pid);
    SlotUtils::Collect(farm, *place.slot, *place.build);
    Give(farm, harvest);
    TaskUtils::AddConsum(farm, harvest);
    if (bonus > 0) Give(farm, {{pid, bonus}});
    return {};
}

Refusal Cancel(Call& call, const Requests::SlotsCancel& request) {
    OwnFarm& farm = call.farm;
    const Place place(farm.player, request.Sid);
    if (!place) return ErrorConsts::Slots::SLOT_NOT_EXISTS;
    if (Refusal refusal = SlotUtils::MayCancel(ABitEarlier(farm), *place.slot, *place.build)) return refusal;
    if (const auto* product = farm.config.FindProduct(place.slot->Pid)) {
        Give(farm, product->Prices);
        TaskUtils::AddConsum(farm, product->Prices);
    }
    SlotUtils::Cancel(farm, *place.slot);
    return {};
}

Refusal Accelerate(Call& call, const Requests::SlotsAccelerate& request) {
    OwnFarm& farm = call.farm;
    const Place place(farm.player, request.Sid);
    if (!place) return ErrorConsts::Slots::SLOT_NOT_EXISTS;
    if (SlotUtils::IsEmpty(*place.slot)) return ErrorConsts::Slots::SLOT_IS_EMPTY;
    // Otherwise tasks would count what costs nothing and does nothing.
    if (SlotUtils::GetTimeLeft(ABitEarlier(farm), *place.slot) <= 0) return ErrorConsts::Slots::UNABLE_TO_ACCELERATE_SLOT;
    const SlotUtils::Skip skip = SlotUtils::GetSkip(farm, *place.build, *place.slot, request.UseTicket);
    if (!Take(farm, {skip.Price})) return ErrorConsts::NOT_ENOUGH;
    TaskUtils::RemoveConsum(farm, {skip.Price});
    const auto* kind = farm.config.FindBuild(place.build->Type);
    farm.effects.Progress(farm, kind && kind->Group == "site" ? TaskType::BUILDS_AXELERATE : TaskType::SLOTS_AXELERATE, 1, {});
    const std::int64_t seconds =
        std::clamp(request.Delta, std::max<std::int64_t>(0, skip.Seconds - kClockGrace), skip.Seconds + kClockGrace);
    SlotUtils::Accelerate(farm, *place.slot, *place.build, seconds);
    return {};
}

Refusal AdvAccelerate(Call& call, const Requests::SlotsAdvAccelerate& request) {
    OwnFarm& farm = call.farm;
    const Place place(farm.player, request.Sid);
    if (!place) return ErrorConsts::Slots::SLOT_NOT_EXISTS;
    if (Refusal refusal = SlotUtils::MayAdvAccelerate(ABitLater(farm), *place.slot, *place.build)) return refusal;
    SlotUtils::CountAdvAcceleration(farm, *place.build);
    SlotUtils::AdvAccelerate(farm, *place.slot, *place.build);
    return {};
}

Refusal Fertilize(Call& call, const Requests::SlotsFertilize& request) {
    OwnFarm& farm = call.farm;
    const Place place(farm.player, request.Sid);
    if (!place) return ErrorConsts::Slots::SLOT_NOT_EXISTS;
    if (Refusal refusal = SlotUtils::MayFertilize(ABitEarlier(farm), *place.slot, *place.build)) return refusal;
    const Consums price{{std::string(SlotUtils::GetFertilizer(farm.config, *place.build)), 1}};
    if (!Take(farm, price)) return ErrorConsts::NOT_ENOUGH;
    place.slot->Fertilized = true;
    farm.effects.Progress(farm, TaskType::SLOTS_FERTILIZE, 1, {});
    TaskUtils::RemoveConsum(farm, price);
    return {};
}

Refusal Buy(Call& call, const Requests::SlotsBuy& request) {
    OwnFarm& farm = call.farm;
    const auto build = FindBuild(farm.player, request.Bid);
    if (!build) return ErrorConsts::Builds::NO_SUCH_BUILDING;
    const auto slots = std::int64_t(SlotUtils::SlotsOf(farm.player, build->Id).size());
    const auto* price = SlotUtils::GetSlotPrice(farm.config, *build, slots);
    if (!price) return ErrorConsts::Slots::BUILDING_HAS_MAXIMUM_SLOTS;
    if (!Take(farm, {*price})) return ErrorConsts::NOT_ENOUGH;
    TaskUtils::RemoveConsum(farm, {*price});
    SlotUtils::Create(farm, build->Id);
    if (const auto* kind = farm.config.FindBuild(build->Type); kind->Group == "produce")
        farm.effects.Progress(farm, TaskType::SLOTS_PURCHASE, 1, build->Type);
    return {};
}

Refusal RemoveFruitTree(Call& call, const Requests::BuildsRemoveFruitTree& request) {
    OwnFarm& farm = call.farm;
    const auto build = FindBuild(farm.player, request.Bid);
    if (Refusal refusal = MayBeMeant(build, request.T)) return refusal;
    if (Refusal refusal = MayRemoveFruitTree(farm, *build)) return refusal;
    const auto& kind = *farm.config.FindBuild(build->Type);
    if (!CheckIsCanBuy(farm, kind.RemovePrices)) return ErrorConsts::NOT_ENOUGH;
    const Consums rewards = DrawRemoveRewards(call.world.dice, kind);
    Replace(farm, build, kind.RemovePrices, rewards);
    call.Reply(rewards);
    return {};
}

Refusal DisableBuffs(Call& call, const Requests::BuffsDisable& request) {
    OwnFarm later = call.farm;
    later.now += kClockGrace;
    for (const std::string& id : request.BuffIdList) BuffUtils::Expire(later, id);
    return {};
}

constexpr Handler kHandlers[] = {
    On<Produce>,   On<Collect>, On<Cancel>,          On<Accelerate>,   On<AdvAccelerate>,
    On<Fertilize>, On<Buy>,     On<RemoveFruitTree>, On<DisableBuffs>,
};

}  // namespace

std::span<const Handler> ProductionHandlers() { return kHandlers; }

}  // namespace Server
