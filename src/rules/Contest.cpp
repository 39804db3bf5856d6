#include "rules/Contest.h"

#include <algorithm>
#include <utility>

#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Farm.h"
#include "records/static/Orders.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Inventory.h"
#include "rules/Rewards.h"

namespace ContestUtils {

std::int64_t MinLevel(const Farm& farm) {
    const auto* billboard = farm.config.FindBuild("billboard");
    return billboard && !billboard->Prices.empty() ? billboard->Prices[0].Level : 0;
}

bool IsRewardAvailable(const Farm& farm) {
    const auto& result = farm.player.DailyRating->Reward;
    return result && !result->Rewarded && !result->Reward.Type.empty() && result->Reward.Amount > 0;
}

Net::AuthResponse::Consum RewardOf(const Farm& farm, std::int64_t place) {
    const auto* set = Rewards::FindGift(farm, "rating_" + std::to_string(place));
    const auto rewards = set ? ProjectUtils::GetRewards(farm, set->Gifts) : std::vector<Net::AuthResponse::Consum>();
    return rewards.empty() ? Net::AuthResponse::Consum() : rewards.front();
}

bool CanDo(const Farm& farm, const Net::Static::TaskData& task) {
    return task.CamRules.empty() || std::ranges::any_of(task.CamRules, [&](const std::string& kind) {
               return Buildings::CountStanding(farm.player, kind) > 0;
           });
}

bool Count(OwnFarm& farm, std::string_view task, std::int64_t amount) {
    auto& contest = *farm.player.DailyRating;
    if (contest.TaskId != task || farm.now >= contest.RewardTimer) return false;
    auto own = std::ranges::find(contest.Places, farm.player.Uid, &Net::AuthResponse::DailyRatingData::Uid);
    if (own == contest.Places.end()) return false;
    own->Score += amount;
    // Rewards belong to places, not to players. An overtaken rival goes down by one place. That isn't always the player's old
    // place, because the table may leave out places between the last two rows.
    for (; own != contest.Places.begin() && (own - 1)->Score < own->Score; --own) {
        auto& rival = *(own - 1);
        const std::int64_t next = rival.Place + 1;
        const auto reward = next == own->Place ? own->Reward : RewardOf(farm, next);
        own->Place = std::exchange(rival.Place, next);
        own->Reward = std::exchange(rival.Reward, reward);
        std::swap(*own, rival);
    }
    return true;
}

}  // namespace ContestUtils
