#include "rules/Replacement.h"

#include <algorithm>
#include <string>

#include "records/Buildings.h"
#include "records/Consum.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "rules/PlayerIds.h"
#include "rules/Slots.h"
#include "rules/Tasks.h"

using namespace ProjectUtils;

namespace Replacement {

void Add(OwnFarm& farm, const BuildPtr& build) {
    build->Id = NextId(farm.player);
    farm.player.Builds.push_back(build);
    SlotUtils::InitAdd(farm, *build);
    TaskUtils::ProcessBuildsMaxTask(farm, build->Type);
}

BuildPtr Create(OwnFarm& farm, std::string_view kind, std::int64_t x, std::int64_t y) {
    const auto build = std::make_shared<Net::AuthResponse::Build>();
    build->X = x, build->Y = y, build->Type = kind;
    Add(farm, build);
    return build;
}

void Remove(OwnFarm& farm, BuildPtr build) {
    std::erase(farm.player.Builds, build);
    std::erase_if(farm.player.Slots, [&](const auto& slot) { return slot->Bid == build->Id; });
    TaskUtils::ProcessBuildsMaxTask(farm, build->Type);
}

}  // namespace Replacement
