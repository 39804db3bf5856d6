#include "rules/Daily.h"
#include "records/Progress.h"
#include "records/requests/Progress.h"
#include "rules/Tasks.h"
#include "server/Contests.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

void Pay(Call& call, const std::vector<Net::AuthResponse::Consum>& goods) {
    Inventory::Give(call.farm, goods);
    TaskUtils::AddConsum(call.farm, goods);
}

// ---- the calendar

Refusal GetReward(Call& call, const Requests::DailyBonusGetReward& request) {
    if (Refusal refusal = DailyBonusUtils::MayGetReward(call.farm, request.Day)) return refusal;
    const auto taken = DailyBonusUtils::TakeReward(call.farm);
    if (taken.Rewards) Pay(call, *taken.Rewards);
    if (taken.ExtraRewards) Pay(call, *taken.ExtraRewards);
    call.Reply(taken);
    return {};
}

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
    On<GetReward>,
    On<OnLevelUp>,
    On<GetPlaces>,
    Does<Requests::RatingGetReward>,
};

}  // namespace

std::span<const Handler> DailyHandlers() { return kHandlers; }

}  // namespace Server
