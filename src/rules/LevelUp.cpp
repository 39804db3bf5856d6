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

// Some things are only ever given so many times.
std::vector<Net::AuthResponse::Consum> Drop(OwnFarm& farm, std::vector<Net::AuthResponse::Consum> rewards) {
    std::erase_if(rewards, [&](auto& reward) {
        const auto* product = farm.config.FindProduct(reward.Type);
        if (!product) return true;
        std::int64_t& received = farm.player.Drops[reward.Type];
        if (product->MaxDrop >= 0) reward.Amount = std::min(reward.Amount, product->MaxDrop - received);
        if (reward.Amount >= 1) received += reward.Amount;
        return reward.Amount < 1;
    });
    return rewards;
}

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

std::vector<Net::AuthResponse::Consum> LevelUp(OwnFarm& farm) {
    const auto* completed = GetLevelData(farm);
    const std::int64_t xp = GetXpForUp(farm);
    if (farm.player.Level < Cap(farm)) ++farm.player.Level;
    if (xp > 0) farm.effects.Change(farm, "xp", -xp);
    ChainTaskUtils::Follow(farm);
    return completed ? Drop(farm, completed->Rewards) : std::vector<Net::AuthResponse::Consum>();
}

}  // namespace PlayerUtils
