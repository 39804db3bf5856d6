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

constexpr Handler kHandlers[] = {
    On<Unlock>,
    Does<Requests::BuildsRemoveChest>,
    Does<Requests::BuildsRemoveSubmarineBox>,
};

}  // namespace

std::span<const Handler> ChestHandlers() { return kHandlers; }

}  // namespace Server
