#include "rules/Cave.h"

#include "records/Buildings.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/requests/Shop.h"
#include "rules/Action.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/Days.h"

// Renting the ruby cave for coins, and taking the day's rubies.
namespace Requests {

using namespace CaveUtils;
using namespace ProjectUtils;

namespace {
bool HasCave(const Farm& farm) { return Buildings::CountStanding(farm.player, "cave") > 0; }
}  // namespace

Refusal PaymentsBuyCaveSoft::May(const Farm& farm) const {
    return HasCave(farm) && SoftPrice(farm) > 0 && !IsActive(farm, kSoft) ? Refusal() : ErrorConsts::REFUSED;
}
Consums PaymentsBuyCaveSoft::Price(const Farm& farm) const { return {{"coins", SoftPrice(farm)}}; }
Outcome PaymentsBuyCaveSoft::Do(OwnFarm& farm) const {
    SetPlayerCustomLong(farm, kSoft.Started, GetDayBegin(farm.now));
    return {};
}

Refusal PaymentsGetCaveReward::May(const Farm& farm) const {
    return HasCave(farm) && IsRewardDue(farm) ? Refusal() : ErrorConsts::REFUSED;
}
Outcome PaymentsGetCaveReward::Do(OwnFarm& farm) const {
    std::int64_t rubies = 0;
    for (const Rent& rent : {kSoft, kHard}) {
        if (!IsRewardDue(farm, rent)) continue;
        rubies += GetConstLong(farm, rent.Daily);
        SetPlayerCustomLong(farm, rent.Rewarded, GetDayBegin(farm.now));
    }
    if (rubies == 0) return {};
    return {.Gained = {{"ruby", rubies}}};
}

}  // namespace Requests
