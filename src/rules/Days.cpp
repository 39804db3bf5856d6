#include "rules/Days.h"

#include <utility>

#include "rules/Constants.h"
#include "rules/TaskType.h"

namespace ProjectUtils {

namespace {

constexpr std::string_view kCounters[] = {
    "advOpenChestCounter",    "advOpenChestTimer",    "advBuildCounter", "advBuildTimer",     "advPierOrderCounter",
    "advPierOrderTimer",      "advProduceCounter",    "advProduceTimer", "advTheaterCounter", "advTheaterTimer",
    "advMineAttemptsCounter", "advMineAttemptsTimer", "advCounter",
};
constexpr std::pair<std::string_view, std::string_view> kLimits[] = {
    {"batteries", "batteriesDayLimit"},
    {"burnCount", "fireDayLimit"},
    {"balloonLimit", "balloon_day_limit"},
    {"friendsRequestCounter", "friendsRequestCount"},
};

}  // namespace

void StartDay(Farm& farm) {
    ++farm.player.Service.VisitDay;
    for (const std::string_view counter : kCounters) SetPlayerCustomLong(farm, counter, 0);
    for (const auto& [value, limit] : kLimits) SetPlayerCustomLong(farm, value, GetConstInt(farm, limit));
    farm.effects.Progress(farm, TaskType::LOGINS_TOTAL, 1, {});
}

}  // namespace ProjectUtils
