#include "rules/Friends.h"

#include "records/Errors.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/Seasons.h"

namespace FriendUtils {

using namespace ErrorConsts;

bool MayVisit(const Farm& farm) { return farm.player.Level >= ProjectUtils::GetConstLong(farm, "friendsVisitMinLevel"); }

bool MayAskAnother(const Farm& farm) {
    return MayVisit(farm) && ProjectUtils::GetPlayerCustomLong(farm.player, Custom::FriendsRequestCounter) > 0;
}

const Net::Static::BuildDataPrice* GetGiftRow(const Farm& friends, const Net::Static::BuildData& kind) {
    const auto* next = ProjectUtils::GetCurrentBuildingPrice(friends, kind);
    return next ? next : ProjectUtils::GetCurrentBuildingPrice(friends, kind, true);
}

const Net::AuthResponse::Consum& GetGiftPrice(const Net::Static::BuildDataPrice& row) {
    return row.Gift.Type.empty() ? row.Price : row.Gift;
}

Refusal MayGiveBuilding(const Farm& friends, const Net::Static::BuildData& kind) {
    if (!kind.Salable) return Builds::BUILDING_NOT_SALABLE;
    if (!kind.Giftable) return Builds::BUILDING_NOT_GIFTABLE;
    if (kind.SalableOnlySeason && !SeasonUtils::GetActiveSeasonData(friends)) return Builds::BUILDING_NOT_SALABLE_OUTSIDE_SEASON;
    if (!GetGiftRow(friends, kind)) return Builds::NO_LEVEL_PRICE_FOR_BUILDING;
    const std::int64_t limit = ProjectUtils::GetBuildingLimitMax(friends, kind);
    if (limit >= 1 && Buildings::Count(friends.player, kind.Id) >= limit) return Builds::BUILDING_LIMIT_REACHED;
    return {};
}

}  // namespace FriendUtils
