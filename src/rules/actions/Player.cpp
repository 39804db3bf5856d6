#include "records/Player.h"
#include "records/requests/Player.h"
#include "records/static/Orders.h"
#include "rules/Action.h"
#include "rules/AdvertLimits.h"
#include "rules/Constants.h"
#include "rules/Inventory.h"
#include "rules/LevelUp.h"
#include "rules/Rewards.h"
#include "rules/Slots.h"

namespace Requests {

using namespace ProjectUtils;

// ---- reaching the next level, which also finishes all production

Refusal PlayerLevelUp::May(const Farm& farm) const { return PlayerUtils::MayLevelUp(farm); }
Outcome PlayerLevelUp::Do(OwnFarm& farm) const {
    Outcome outcome{.Gained = PlayerUtils::LevelUp(farm)};
    outcome.Steps = {{TaskType::LEVEL_UP, farm.player.Level}};
    SlotUtils::FinishAllProduction(farm);
    return outcome;
}

// ---- an advert at the theatre. It counts for the daily limit even if the player cancels it.

Refusal PlayerAdvTheaterReward::May(const Farm& farm) const { return Rewards::MayGetAdvTheaterReward(farm); }
Consums PlayerAdvTheaterReward::Draw(const Farm& farm, Dice&) const {
    const std::string day = std::to_string(GetPlayerCustomLong(farm.player, Custom::TheaterGiftSlot));
    const auto* gift = IsCancelled ? nullptr : Rewards::FindGift(farm, "adv_theater_" + day);
    Consums rewards = gift ? GetRewards(farm, gift->Gifts) : Consums();
    if (rewards.size() > 1) rewards.resize(1);
    return rewards;
}
Outcome PlayerAdvTheaterReward::Do(OwnFarm& farm, const Consums& rewards) const {
    AdvertLimits::CountWatched(farm, Advert::Theater);
    return {.Gained = rewards};
}

}  // namespace Requests
