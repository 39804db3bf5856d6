#include "rules/Chests.h"
#include "records/Buildings.h"
#include "records/static/Farm.h"

#include "records/requests/Buildings.h"
#include "records/requests/Production.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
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

void CountDrops(OwnFarm& farm, const ChestUtils::Consums& drops) {
    for (const auto& drop : drops) IncPlayerDrops(farm.player, drop.Type, drop.Amount);
}

Refusal Unlock(Call& call, const Requests::SlotsOpenChest& request) {
    OwnFarm& farm = call.farm;
    const auto build = FindBuild(farm.player, request.Bid);
    if (!build) return ErrorConsts::Builds::NO_SUCH_BUILDING;
    if (Refusal refusal = ChestUtils::MayUnlock(ABitLater(farm), *build, request.Momentum)) return refusal;
    if (request.Momentum && !Take(farm, {ChestUtils::kKey})) return ErrorConsts::NOT_ENOUGH;
    ChestUtils::Unlock(farm, *SlotUtils::SlotsOf(farm.player, build->Id).front(), *build, request.Momentum);
    if (request.Momentum)
        TaskUtils::RemoveConsum(farm, {ChestUtils::kKey});
    else
        farm.effects.Progress(farm, TaskType::SLOTS_OPEN_CHEST, 1, {});
    return {};
}

Refusal Open(Call& call, const Requests::BuildsRemoveChest& request) {
    OwnFarm& farm = call.farm;
    const auto build = FindBuild(farm.player, request.Bid);
    if (Refusal refusal = MayBeMeant(build, request.T)) return refusal;
    if (Refusal refusal = ChestUtils::MayOpen(ABitLater(farm), *build)) return refusal;
    const auto& kind = *farm.config.FindBuild(build->Type);
    if (!CheckIsCanBuy(farm, kind.RemovePrices)) return ErrorConsts::NOT_ENOUGH;
    const auto contents = ChestUtils::DrawContents(farm, call.world.dice, kind);
    CountDrops(farm, contents);
    Replace(farm, build, kind.RemovePrices, contents);
    call.Reply(contents);
    return {};
}

Refusal TakeFromBox(Call& call, const Requests::BuildsRemoveSubmarineBox& request) {
    OwnFarm& farm = call.farm;
    const auto box = FindBuild(farm.player, request.Bid);
    if (Refusal refusal = MayBeMeant(box, request.T)) return refusal;
    if (box->Type != "box_chest") return ErrorConsts::Builds::MISMATCHED_BID;
    const auto [taken, left] = ChestUtils::TakeFromBox(farm, *box);
    CountDrops(farm, taken);
    if (left.empty()) {
        Replace(farm, box, {}, taken);
        return {};
    }
    Give(farm, taken);
    TaskUtils::AddConsum(farm, taken);
    box->RemoveRewards = left;
    return {};
}

constexpr Handler kHandlers[] = {
    On<Unlock>,
    On<Open>,
    On<TakeFromBox>,
};

}  // namespace

std::span<const Handler> ChestHandlers() { return kHandlers; }

}  // namespace Server
