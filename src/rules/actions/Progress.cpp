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

// The rewards of achievements, of the chain of tasks and of the billboard's contest.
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
    if (chain.CurrentChainTaskId == ChainTaskId) ChainTaskUtils::GoOn(farm);
    const auto* data = farm.config.FindChainTask(ChainTaskId);
    return {.Gained = data ? data->Rewards : Consums()};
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
