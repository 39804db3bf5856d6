#include "rules/Daily.h"

#include <string>

#include "base/Lookup.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Orders.h"
#include "rules/Constants.h"
#include "rules/Days.h"
#include "rules/Rewards.h"

namespace DailyBonusUtils {

using namespace ProjectUtils;

namespace {

constexpr char kPresents[] = "daily_", kExtras[] = "daily_extra_";  // names of the gift sets, followed by the day

// Includes goods above the player's level, because the player may reach it by that day.
std::vector<Net::AuthResponse::Consum> PresentOf(const Farm& farm, const std::string& gifts, std::int32_t day) {
    std::vector<Net::AuthResponse::Consum> present;
    if (const auto* gift = Rewards::FindGift(farm, gifts + std::to_string(day)))
        for (const auto& row : gift->Gifts) present.push_back({row.Type, row.Min});
    return present;
}

std::vector<Reward> RewardsOf(const Farm& farm, const std::string& gifts, std::int32_t days) {
    std::vector<Reward> all;
    for (std::int32_t day = 1; day <= days; ++day)
        if (auto present = PresentOf(farm, gifts, day); !present.empty()) all.push_back({day, false, std::move(present)});
    return all;
}

// Updates the presents that haven't been taken to the player's current level.
void UpdatePresents(const Farm& farm, std::vector<Reward>& rewards, const std::string& gifts) {
    for (Reward& reward : rewards)
        if (auto present = PresentOf(farm, gifts, reward.Day); !reward.Rewarded && !present.empty())
            reward.List = std::move(present);
}

const Reward* OfToday(const Farm& farm, const std::vector<Reward>& rewards) {
    return FindBy(rewards, &Reward::Day, farm.player.DailyBonus->ActiveDay);
}

void StartCalendar(OwnFarm& farm) {
    constexpr std::int32_t kDays = 28;
    farm.player.DailyBonus = Net::AuthResponse::DailyBonus{1, GetDayBegin(farm.now), RewardsOf(farm, kPresents, kDays),
                                                           RewardsOf(farm, kExtras, kDays)};
}

}  // namespace

bool IsEnabled(const Farm& farm) {
    return GetConstBool(farm, "dailyBonusEnable") && farm.player.Level >= GetConstLong(farm, "dailyBonusMinLevel");
}

bool IsPresentDue(const Farm& farm) {
    const Reward* today = GetDailyBonusReward(farm);
    return today && !today->Rewarded && IsEnabled(farm);
}

void StartFirstCalendar(OwnFarm& farm) {
    if (farm.player.DailyBonus->Rewards.empty() && IsEnabled(farm)) StartCalendar(farm);
}

void StartDay(OwnFarm& farm) {
    StartFirstCalendar(farm);
    UpdatePresents(farm, farm.player.DailyBonus->Rewards, kPresents);
    UpdatePresents(farm, farm.player.DailyBonus->ExtraRewards, kExtras);
    const Reward* today = GetDailyBonusReward(farm);
    if (!today || !today->Rewarded) return;
    if (today == &farm.player.DailyBonus->Rewards.back())
        StartCalendar(farm);
    else
        farm.player.DailyBonus->ActiveDay = (today + 1)->Day;
}

const Reward* GetDailyBonusReward(const Farm& farm) { return OfToday(farm, farm.player.DailyBonus->Rewards); }

}  // namespace DailyBonusUtils
