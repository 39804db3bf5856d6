#include "rules/Cave.h"

#include "records/static/Farm.h"
#include "rules/Constants.h"
#include "rules/Days.h"
#include "rules/LevelUp.h"
#include "rules/Timers.h"

namespace CaveUtils {

using namespace ProjectUtils;

Net::AuthResponse::Timer TimerOf(const Farm& farm, const Rent& rent) {
    return {.StartTime = GetPlayerCustomLong(farm.player, rent.Started), .Duration = 30 * kDay};
}
bool IsActive(const Farm& farm, const Rent& rent) { return IsInProgress(TimerOf(farm, rent), farm.now); }
bool IsActive(const Farm& farm) { return IsActive(farm, kSoft) || IsActive(farm, kHard); }

bool IsRewardDue(const Farm& farm, const Rent& rent) {
    return IsActive(farm, rent) && GetDayBegin(GetPlayerCustomLong(farm.player, rent.Rewarded)) != GetDayBegin(farm.now);
}
bool IsRewardDue(const Farm& farm) { return IsRewardDue(farm, kSoft) || IsRewardDue(farm, kHard); }

std::int64_t SoftPrice(const Farm& farm) {
    const auto* level = PlayerUtils::GetLevelData(farm);
    return level ? level->CaveCoinsPrice : 0;
}

}  // namespace CaveUtils
