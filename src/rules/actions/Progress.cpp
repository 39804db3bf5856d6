#include "records/Progress.h"

#include "records/Errors.h"
#include "records/Player.h"
#include "records/requests/Progress.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Achievements.h"
#include "rules/Action.h"
#include "rules/ChainTasks.h"
#include "rules/Contest.h"
#include "rules/Daily.h"

// Taking the rewards of achievements, chain tasks, the calendar and the billboard's contest.
namespace Requests {

Refusal AchievsComplete::May(const Farm& farm) const {
    return AchievementUtils::IsRewardAvailable(farm, Aid) ? Refusal() : ErrorConsts::REFUSED;
}
Outcome AchievsComplete::Do(OwnFarm& farm) const {
    const auto achiev = std::ranges::find(farm.player.Achievs, Aid, &Net::AuthResponse::Achiev::Id);
    const auto* data = farm.config.FindAchiev(Aid);
    if (achiev == farm.player.Achievs.end() || !data) return {};
    const auto* reached = AchievementUtils::LevelOf(*data, &*achiev);
    ++achiev->Level;
    return {.Gained = reached->Rewards, .Steps = {{TaskType::ACHIEVS_COMPLETE}}};
}

Refusal ChainTasksGetReward::May(const Farm& farm) const {
    using namespace ErrorConsts::ChainTasks;
    const auto& started = farm.player.ChainTasks->InProgress;
    if (started.empty()) return MECHANICS_DISABLED;
    const auto task = started.find(ChainTaskId);
    if (task == started.end()) return NO_CHAIN_TASK;
    if (!task->second.IsCompleted) return NOT_COMPLETED;
    if (task->second.IsRewarded) return ALREADY_REWARDED;
    return farm.config.FindChainTask(ChainTaskId) ? Refusal() : NO_CHAIN_TASK_INFO;
}
Outcome ChainTasksGetReward::Do(OwnFarm& farm) const {
    auto& chain = *farm.player.ChainTasks;
    chain.InProgress[ChainTaskId].IsRewarded = true;
    if (chain.CurrentChainTaskId == ChainTaskId) ChainTaskUtils::ChooseNext(farm);
    const auto* data = farm.config.FindChainTask(ChainTaskId);
    return {.Gained = data ? data->Rewards : Consums()};
}

Refusal DailyBonusGetReward::May(const Farm& farm) const {
    using namespace ErrorConsts::Daily;
    if (farm.player.DailyBonus->Rewards.empty()) return NO_ACTIVE_DAILY;
    const auto* today = DailyBonusUtils::GetDailyBonusReward(farm);
    if (!today) return NO_DAILY_DATA;
    if (today->Day != Day) return DAY_NOT_AVAILABLE;
    return today->Rewarded ? ALREADY_REWARDED : Refusal();
}
DailyBonusGetReward::Reply DailyBonusGetReward::Draw(const Farm& farm, Dice&) const {
    const auto of = [this](const auto& rewards) -> std::optional<Consums> {
        const auto today = std::ranges::find(rewards, Day, &DailyBonusUtils::Reward::Day);
        return today == rewards.end() || today->Rewarded ? std::nullopt : std::optional(today->List);
    };
    return {of(farm.player.DailyBonus->Rewards), of(farm.player.DailyBonus->ExtraRewards)};
}
Outcome DailyBonusGetReward::Do(OwnFarm& farm, const Reply& presents) const {
    Outcome outcome;
    const auto take = [&](const std::optional<Consums>& goods, std::vector<DailyBonusUtils::Reward>& rewards) {
        if (!goods) return;  // not in the reply, so it can still be taken later
        for (auto& reward : rewards) reward.Rewarded |= reward.Day == Day;
        outcome.Gained.insert(outcome.Gained.end(), goods->begin(), goods->end());
    };
    take(presents.Rewards, farm.player.DailyBonus->Rewards);
    take(presents.ExtraRewards, farm.player.DailyBonus->ExtraRewards);
    return outcome;
}

Refusal RatingGetReward::May(const Farm& farm) const {
    return ContestUtils::IsRewardAvailable(farm) ? Refusal() : ErrorConsts::REFUSED;
}
Outcome RatingGetReward::Do(OwnFarm& farm) const {
    auto& result = farm.player.DailyRating->Reward;
    if (!result) return {};
    result->Rewarded = true;
    return {.Gained = {result->Reward}};
}

}  // namespace Requests
