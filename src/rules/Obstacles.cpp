#include "rules/Obstacles.h"

#include <algorithm>

#include "records/Errors.h"

namespace ObstacleUtils {

bool IsWildPlant(const Net::Static::BuildData& kind) {
    static constexpr std::string_view kGroups[] = {"decor_fence", "decor_bush", "decor_tree", "stone"};
    return std::find(std::begin(kGroups), std::end(kGroups), kind.Group) != std::end(kGroups);
}

Refusal MayClear(const Farm& farm, const Net::AuthResponse::Build& build) {
    const auto* kind = farm.config.FindBuild(build.Type);
    if (!kind || !(IsWildPlant(*kind) || IsGrass(*kind))) return ErrorConsts::Builds::MISMATCHED_BID;
    return farm.player.Level < GetClearingLevel(*kind) ? Refusal(ErrorConsts::Regions::INSUFFICIENT_PLAYER_LEVEL) : Refusal();
}

}  // namespace ObstacleUtils
