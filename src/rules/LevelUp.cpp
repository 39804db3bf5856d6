#include "rules/LevelUp.h"

#include <algorithm>

#include "records/Consum.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/ChainTasks.h"
#include "rules/Constants.h"
#include "rules/Inventory.h"

namespace PlayerUtils {

namespace {

std::int64_t Cap(const Farm& farm) { return ProjectUtils::GetConstLong(farm, "capLevel"); }

}  // namespace

const Net::Static::LevelData* GetLevelData(const Farm& farm) {
    return farm.config.FindLevel(std::min(farm.player.Level, Cap(farm)));
}

std::int64_t GetXpForUp(const Farm& farm) {
    const auto* level = GetLevelData(farm);
    return level ? level->XpForUp : 0;
}

Refusal MayLevelUp(const Farm& farm) {
    const std::int64_t needed = GetXpForUp(farm);
    return needed < 1 || Inventory::Owned(farm.player, "xp") < needed ? ErrorConsts::REFUSED : Refusal();
}

std::vector<Net::AuthResponse::Consum> GetLevelRewards(const Farm& farm) {
    std::vector<Net::AuthResponse::Consum> rewards;
    const auto* completed = GetLevelData(farm);
    if (!completed) return rewards;
    for (auto reward : completed->Rewards) {
        const auto* product = farm.config.FindProduct(reward.Type);
        if (!product) continue;
        if (product->MaxDrop >= 0)
            reward.Amount = std::min(reward.Amount, product->MaxDrop - ProjectUtils::GetPlayerDrops(farm.player, reward.Type));
        if (reward.Amount > 0) rewards.push_back(reward);
    }
    return rewards;
}

std::vector<Net::AuthResponse::Consum> LevelUp(OwnFarm& farm) {
    auto rewards = GetLevelRewards(farm);
    const std::int64_t xp = GetXpForUp(farm);
    if (farm.player.Level < Cap(farm)) ++farm.player.Level;
    if (xp > 0) farm.effects.Change(farm, "xp", -xp);
    ProjectUtils::IncPlayerDrops(farm.player, rewards);
    ChainTaskUtils::Update(farm);
    return rewards;
}

}  // namespace PlayerUtils
