#include "game/greenhouse/Greenhouses.h"

#include <algorithm>

#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/ProjectUtils.h"
#include "game/greenhouse/DialogGreenhouseReward.h"
#include "game/net/Operation.h"
#include "game/ui/DialogSystem.h"
#include "records/Player.h"
#include "records/requests/Greenhouse.h"

void CheckForRatingRewards(std::function<void()> ended) {
    const auto& global = *Global::Instance();
    if (global.IsNeedReset || global.IsFriendFarm) return;
    SendOperation(
        Requests::GreenhouseCheckForRatingRewards{},
        [ended](auto& rewards) {
            OwnFarm farm = MyFarm();
            farm.player.Vegetables->RatingRewards = std::move(rewards);
            if (ended) ended();
        },
        [ended](const OpError*) {
            if (ended) ended();
        });
}

// Rewards of a vegetable that is still in its greenhouse are left out: they are shown with the harvest.
void ShowRatingRewards() {
    const auto& vegetables = MyFarm().player.Vegetables;
    const auto belongs = [&](const auto& reward) {
        const bool local = reward.RatingType == kLocalRating;
        return std::any_of(vegetables->Greenhouses.begin(), vegetables->Greenhouses.end(), [&](const auto& one) {
            return local ? one->LocalRatingId == reward.LocalRatingId
                         : one->Vegetable && one->Vegetable->Type == reward.VegetableId;
        });
    };
    for (const std::string_view type : {kLocalRating, kSeasonRating})
        for (const auto& reward : vegetables->RatingRewards)
            if (reward.RatingType == type && !belongs(reward))
                DialogSystem::ToQueue<DialogGreenhouseReward>(
                    [reward](DialogGreenhouseReward& dialog) { dialog.Activate(reward); });
}

void CheckGreenhousesOnStart() {
    if (MyFarm().player.Level >= ProjectUtils::GetConstLong("vegetablesPlayerMinLevel")) CheckForRatingRewards(ShowRatingRewards);
}
