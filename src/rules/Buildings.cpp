#include "rules/Buildings.h"

#include <algorithm>

#include "base/Dice.h"
#include "base/Lookup.h"
#include "records/Buildings.h"
#include "records/Consum.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Kinds.h"
#include "rules/Slots.h"

namespace Buildings {

std::shared_ptr<Net::AuthResponse::Build> Find(Net::AuthResponse::Player& player, std::int64_t id) {
    return FindById(player.Builds, id);
}
std::shared_ptr<const Net::AuthResponse::Build> Find(const Net::AuthResponse::Player& player, std::int64_t id) {
    return FindById(player.Builds, id);
}

Refusal CheckKind(const std::shared_ptr<const Net::AuthResponse::Build>& build, std::string_view kind) {
    if (!build) return ErrorConsts::Builds::NO_SUCH_BUILDING;
    return build->Type == kind ? Refusal() : ErrorConsts::Builds::MISMATCHED_BID;
}

const Net::Static::BuildData* KindOf(const Farm& farm, const Net::AuthResponse::Build& build) {
    const auto* kind = farm.config.FindBuild(build.Type);
    const auto isLost = [&](const auto& slot) {
        return slot->Bid == build.Id && !slot->Pid.empty() && !farm.config.FindBuild(slot->Pid);
    };
    const bool isSite = kind && Kinds::Of(*kind).Work == Kinds::Work::Site;
    return isSite && std::ranges::any_of(farm.player.Slots, isLost) ? nullptr : kind;
}

std::int64_t CountStanding(const Net::AuthResponse::Player& player, std::string_view kind) {
    return std::count_if(player.Builds.begin(), player.Builds.end(), [&](const auto& build) { return build->Type == kind; });
}

std::int64_t Count(const Net::AuthResponse::Player& player, std::string_view kind) {
    return CountStanding(player, kind) +
           std::count_if(player.Slots.begin(), player.Slots.end(), [&](const auto& slot) { return slot->Pid == kind; });
}

std::vector<std::string> GetNonProducedProducts(const Farm& farm) {
    std::vector<std::string> products;
    for (const auto& product : farm.config.ProductDatas) {
        bool made = false, known = false;
        for (const auto& kind : farm.config.BuildDatas) {
            if (!Contains(kind.Produce, product.Id)) continue;
            known = true;
            if ((made = CountStanding(farm.player, kind.Id) > 0)) break;
        }
        if (known && !made) products.push_back(product.Id);
    }
    return products;
}

std::int64_t NeededLevel(const Net::Static::BuildData& kind) { return kind.Prices.empty() ? 0 : kind.Prices.front().Level; }

std::vector<Net::AuthResponse::Consum> SitePrices(const Net::Static::BuildData& kind, std::int64_t finished) {
    for (const auto& row : kind.Prices)
        if (row.Limit == -1 || row.Limit > finished) return row.SitePrices;
    return {};
}

std::vector<Net::AuthResponse::Consum> DrawRemoveRewards(Dice& dice, const Net::Static::BuildData& kind) {
    std::vector<Net::AuthResponse::Consum> rewards;
    for (const auto& row : kind.RemoveRewards) {
        if (row.Prob > 0 && row.Prob < 1 && dice.Share() >= row.Prob) continue;
        if (const std::int64_t amount = dice.Between(row.Min, row.Max); amount > 0) rewards.push_back({row.Type, amount});
    }
    return rewards;
}

Refusal MayRemoveFruitTree(const Farm& farm, const Net::AuthResponse::Build& build) {
    const auto* kind = farm.config.FindBuild(build.Type);
    if (!kind || !Kinds::Of(*kind).DriesUp) return ErrorConsts::Builds::MISMATCHED_BID;
    const auto slots = SlotUtils::SlotsOf(farm.player, build.Id);
    const bool dry = slots.empty() ||
                     (slots.front()->Pid == SlotUtils::kNectar ? slots.front()->Count >= SlotUtils::GetNectarLimit(farm.config)
                                                               : SlotUtils::IsDry(*slots.front()));
    return dry ? Refusal() : ErrorConsts::Builds::TREE_STILL_FRUITS;
}

}  // namespace Buildings

namespace ProjectUtils {

const Net::Static::BuildDataPrice* GetCurrentBuildingPrice(const Farm& farm, const Net::Static::BuildData& kind,
                                                           bool afterCreating) {
    const std::int64_t count = Buildings::Count(farm.player, kind.Id) - (afterCreating ? 1 : 0);
    const Net::Static::BuildDataPrice* last = nullptr;
    for (const auto& row : kind.Prices) {
        if (row.Level > farm.player.Level) continue;
        if (!kind.CalcPriceByLevel && (row.Limit <= 0 || count < row.Limit)) return &row;
        last = &row;
    }
    return kind.CalcPriceByLevel && last && (last->Limit < 0 || count < last->Limit) ? last : nullptr;
}

std::int64_t GetBuildingLimitMax(const Farm& farm, const Net::Static::BuildData& kind) {
    std::int64_t limit = 0;
    for (const auto& row : kind.Prices)
        if (row.Level <= farm.player.Level) limit = row.Limit;
    return limit;
}

}  // namespace ProjectUtils
