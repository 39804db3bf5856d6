#include "rules/Days.h"

#include <utility>

#include "records/Player.h"
#include "rules/AdvertLimits.h"
#include "rules/Constants.h"
#include "rules/TaskType.h"
#include "rules/Weather.h"

using namespace ProjectUtils;

namespace Days {

namespace {

constexpr std::pair<Custom, std::string_view> kLimits[] = {
    {Custom::Batteries, "batteriesDayLimit"},
    {Custom::BurnCount, "fireDayLimit"},
    {Custom::BalloonLimit, "balloon_day_limit"},
    {Custom::FriendsRequestCounter, "friendsRequestCount"},
};

}  // namespace

void Start(OwnFarm& farm) {
    ++farm.player.Service.VisitDay;
    AdvertLimits::StartDay(farm);
    WeatherUtils::StartDay(farm.player.Vegetables->Weather, farm.now);
    for (const auto& [value, limit] : kLimits) SetPlayerCustomLong(farm, value, GetConstInt(farm, limit));
    farm.effects.Progress(farm, TaskType::LOGINS_TOTAL, 1, {});
}

}  // namespace Days
