#include "rules/Repairs.h"

#include "records/Buildings.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/Regions.h"
#include "rules/Slots.h"

namespace ProjectUtils {

using Net::AuthResponse::Build;

Refusal MayFinishSite(const Farm& farm, const Build& site) {
    const auto* kind = farm.config.FindBuild(site.Type);
    if (!kind || kind->Group != "site") return ErrorConsts::Builds::MISMATCHED_BID;
    const auto slots = SlotUtils::SlotsOf(farm.player, site.Id);
    if (slots.empty() || !farm.config.FindBuild(slots.front()->Pid)) return ErrorConsts::Builds::NO_BUILDING_SLOT;
    return SlotUtils::IsComplete(*slots.front(), farm.now) ? Refusal() : ErrorConsts::Builds::NOT_COMPLETED;
}

std::string ReplacerOf(const Farm& farm, const Build& build) {
    const auto* kind = farm.config.FindBuild(build.Type);
    if (!kind || kind->Group != "site") return kind ? kind->RemoveReplacer : std::string();
    const auto slots = SlotUtils::SlotsOf(farm.player, build.Id);
    return slots.empty() ? std::string() : slots.front()->Pid;
}

std::string_view RepairRegion(std::string_view kind) {
    if (kind == "metal_bridge_repair") return "_10";
    if (kind == "stone_stairs_repair") return "_8";
    return {};
}

Refusal MayRepair(const Farm& farm, const Build& build) {
    const auto* kind = farm.config.FindBuild(build.Type);
    if (!kind || kind->Group != "repair" || !farm.config.FindBuild(kind->RemoveReplacer))
        return ErrorConsts::Builds::MISMATCHED_BID;
    if (farm.player.Level < NeededLevel(*kind)) return ErrorConsts::Regions::INSUFFICIENT_PLAYER_LEVEL;
    const bool open = RegionUtils::IsOwned(farm.player, RepairRegion(build.Type));
    return open ? Refusal() : ErrorConsts::Regions::NO_REQUIRED_REGION;
}

}  // namespace ProjectUtils
