#include "records/Errors.h"
#include "records/requests/Greenhouse.h"
#include "rules/Greenhouse.h"
#include "rules/Weather.h"
#include "server/Greenhouses.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

namespace Errors = ErrorConsts::Vegetables;
using namespace Net::AuthResponse;

RefusalOr<VegetablesLocalRatingData> GetLocalPlaces(Call& call, const Requests::GreenhouseGetLocalPlaces& request) {
    const auto greenhouse = GreenhouseUtils::Find(call.farm.player, request.Bid);
    if (!greenhouse) return Errors::GREENHOUSE_NOT_EXISTS;
    if (!greenhouse->Vegetable || greenhouse->LocalRatingId.empty()) return Errors::NO_LOCAL_RATING;
    const auto& timer = greenhouse->Vegetable->ExpirationTimer;
    return VegetablesLocalRatingData{timer.StartTime + timer.Duration,
                                     Greenhouses::LocalPlaces(call.world, call.farm, *greenhouse)};
}

// Adds vegetables that are not harvested yet to the season's rating, with their present or final weight.
void CountUnharvested(Call& call) {
    Greenhouses::CountForLastSeason(call.world, call.farm, call.farm.now);
    const GreenhouseUtils::Climate climate(call.farm);
    for (const auto& greenhouse : call.farm.player.Vegetables->Greenhouses) {
        auto now = *greenhouse;
        GreenhouseUtils::Grow(climate, now, call.farm.now);
        if (now.Vegetable) Greenhouses::CountForSeason(call.world, call.farm, *now.Vegetable);
    }
}

RefusalOr<std::vector<VegetablesRatingPlace>> GetSeasonPlaces(Call& call, const Requests::GreenhouseGetSeasonPlaces& request) {
    CountUnharvested(call);
    return Greenhouses::SeasonPlaces(call.world, call.farm, request.VegetableType, WeatherUtils::SeasonNumber(call.farm.now));
}

RefusalOr<std::vector<ReciveVegetablesRatingPlace>> CheckForRatingRewards(Call& call,
                                                                          const Requests::GreenhouseCheckForRatingRewards&) {
    for (const auto& greenhouse : call.farm.player.Vegetables->Greenhouses)
        Greenhouses::AddLocalReward(call.world, call.farm, *greenhouse);
    // Before the rewards, because those of a past season are paid only once.
    CountUnharvested(call);
    Greenhouses::AddSeasonRewards(call.world, call.farm);
    return call.farm.player.Vegetables->RatingRewards;
}

constexpr Handler kHandlers[] = {
    On<CheckForRatingRewards>,
    On<GetLocalPlaces>,
    On<GetSeasonPlaces>,
};

}  // namespace

std::span<const Handler> GreenhouseRatingHandlers() { return kHandlers; }

}  // namespace Server
