#include "rules/Daily.h"
#include "records/Progress.h"
#include "records/requests/Progress.h"
#include "server/Contests.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

// ---- the calendar

RefusalOr<Net::AuthResponse::DailyBonus> OnLevelUp(Call& call, const Requests::DailyBonusOnLevelUp&) {
    if (!DailyBonusUtils::IsEnabled(call.farm)) return ErrorConsts::Daily::NO_ACTIVE_DAILY;
    DailyBonusUtils::StartFirstCalendar(call.farm);
    return *call.farm.player.DailyBonus;
}

// ---- the billboard's contest

RefusalOr<Net::AuthResponse::DailyRating> GetPlaces(Call& call, const Requests::RatingGetPlaces&) {
    Contests::Refresh(call.world, call.farm);
    return *call.farm.player.DailyRating;
}

constexpr Handler kHandlers[] = {
    On<OnLevelUp>,
    On<GetPlaces>,
};

}  // namespace

std::span<const Handler> DailyHandlers() { return kHandlers; }

}  // namespace Server
