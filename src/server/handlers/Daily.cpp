#include "rules/Daily.h"
#include "records/Progress.h"
#include "records/requests/Progress.h"
#include "server/Contests.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

// ---- the calendar

Refusal OnLevelUp(Call& call, const Requests::DailyBonusOnLevelUp&) {
    if (!DailyBonusUtils::IsEnabled(call.farm)) return ErrorConsts::Daily::NO_ACTIVE_DAILY;
    DailyBonusUtils::Begin(call.farm);
    call.Reply(*call.farm.player.DailyBonus);
    return {};
}

// ---- the billboard's contest

Refusal GetPlaces(Call& call, const Requests::RatingGetPlaces&) {
    Contests::Refresh(call.world, call.farm);
    call.Reply(*call.farm.player.DailyRating);
    return {};
}

constexpr Handler kHandlers[] = {
    Does<Requests::DailyBonusGetReward>,
    On<OnLevelUp>,
    On<GetPlaces>,
    Does<Requests::RatingGetReward>,
};

}  // namespace

std::span<const Handler> DailyHandlers() { return kHandlers; }

}  // namespace Server
