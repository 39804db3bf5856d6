#include "rules/Contest.h"

#include <algorithm>
#include <utility>

#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

namespace ContestUtils {

std::int64_t MinLevel(const Farm& farm) {
    const auto* billboard = farm.config.FindBuild("billboard");
    return billboard && !billboard->Prices.empty() ? billboard->Prices[0].Level : 0;
}

bool IsRewardAvailable(const Farm& farm) {
    const auto& result = farm.player.DailyRating->Reward;
    return result && !result->Rewarded && !result->Reward.Type.empty() && result->Reward.Amount > 0;
}

bool Count(OwnFarm& farm, std::string_view task, std::int64_t amount) {
    auto& contest = *farm.player.DailyRating;
    if (contest.TaskId != task || farm.now >= contest.RewardTimer) return false;
    auto own = std::ranges::find(contest.Places, farm.player.Uid, &Net::AuthResponse::DailyRatingData::Uid);
    if (own == contest.Places.end()) return false;
    own->Score += amount;
    // A place keeps its number and its reward, whoever holds it.
    for (; own != contest.Places.begin() && (own - 1)->Score < own->Score; --own) {
        std::swap(*own, *(own - 1));
        std::swap(own->Place, (own - 1)->Place);
        std::swap(own->Reward, (own - 1)->Reward);
    }
    return true;
}

}  // namespace ContestUtils
