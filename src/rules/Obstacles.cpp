#include "rules/Obstacles.h"

#include "records/Buildings.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Kinds.h"

namespace ObstacleUtils {

bool IsGrass(const Net::Static::BuildData& kind) { return kind.Group == "grass"; }

bool IsWildPlant(const Net::Static::BuildData& kind) { return Kinds::Of(kind).IsWild; }

Refusal MayClear(const Farm& farm, const Net::AuthResponse::Build& build) {
    const auto* kind = farm.config.FindBuild(build.Type);
    if (!kind || !(IsWildPlant(*kind) || IsGrass(*kind))) return ErrorConsts::Builds::MISMATCHED_BID;
    return farm.player.Level < Buildings::NeededLevel(*kind) ? Refusal(ErrorConsts::Regions::INSUFFICIENT_PLAYER_LEVEL)
                                                             : Refusal();
}

}  // namespace ObstacleUtils
