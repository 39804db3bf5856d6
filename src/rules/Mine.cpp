#include "rules/Mine.h"

#include <algorithm>
#include <functional>

#include "base/Lookup.h"
#include "records/Player.h"
#include "records/Sea.h"
#include "records/static/Farm.h"
#include "records/static/Orders.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Rewards.h"

namespace MineUtils {

const Tool* FindTool(std::string_view product) { return FindBy(kTools, &Tool::product, product); }

bool HaveOpenedBomb(const Mine& mine) {
    return std::ranges::any_of(mine.Slots, [](const auto& cell) { return cell.IsOpen && cell.Type == kBomb; });
}
bool IsOver(const Mine& mine) { return mine.Started && (mine.Completed || mine.Attempts <= 0 || HaveOpenedBomb(mine)); }

std::vector<Consum> GetRewards(const Mine& mine) {
    std::vector<Consum> rewards;
    for (const auto& cell : mine.Slots)
        if (cell.IsOpen && cell.Type != kBomb && cell.Type != kEmpty) rewards.push_back({cell.Type, cell.Amount});
    return rewards;
}

std::vector<std::int64_t> GetNearest(std::int64_t cell) {
    constexpr std::int64_t kAround[][2] = {{-1, 0}, {1, 0}, {-1, 1}, {0, 1}, {1, 1}, {-1, -1}, {0, -1}, {1, -1}};
    std::vector<std::int64_t> nearest;
    for (const auto& [right, down] : kAround) {
        const std::int64_t x = cell % kWidth + right, y = cell / kWidth + down;
        if (x >= 0 && x < kWidth && y >= 0 && y < kCells / kWidth) nearest.push_back(y * kWidth + x);
    }
    return nearest;
}

bool IsBesideBomb(const Mine& mine, std::int64_t cell) {
    const auto around = GetNearest(cell);
    return std::ranges::any_of(
        mine.Slots, [&](const auto& slot) { return slot.Type == kBomb && std::ranges::find(around, slot.Id) != around.end(); });
}

std::vector<Consum> GetBestHidden(const Farm& farm) {
    constexpr std::string_view kCommon[] = {kBomb, kEmpty, "coins", "xp"};
    std::vector<Consum> hidden, best;
    for (const auto& cell : farm.player.Mine->Slots)
        if (!cell.IsOpen && std::ranges::find(kCommon, cell.Type) == std::end(kCommon))
            hidden.push_back({cell.Type, cell.Amount});
    const auto worth = [&](const Consum& one) {
        const auto* product = farm.config.FindProduct(one.Type);
        return product ? product->RubyPrice * one.Amount : 0;
    };
    std::ranges::stable_sort(hidden, std::greater(), worth);
    while (best.size() < 3 && !hidden.empty()) {
        best.push_back(hidden.front());
        hidden.erase(hidden.begin());
        std::ranges::stable_partition(hidden, [&](const Consum& one) { return one.Type != best.back().Type; });
    }
    return best;
}

Mine DrawField(const Farm& farm, Dice& dice) {
    std::vector<Net::Static::RewardElement> rows;
    if (const auto* gift = Rewards::FindGift(farm, "mine")) rows = gift->Gifts;
    // Rewards::Draw leaves out types that are no products, unless they are marked as Decor.
    for (auto& row : rows) row.Decor = row.Decor || row.Type == kBomb || row.Type == kEmpty;
    Mine mine;
    for (std::int64_t id = 0; id < kCells; ++id) {
        const auto found = Rewards::Draw(farm, dice, rows).value_or(Consum{std::string(kEmpty), 1});
        mine.Slots.push_back({.Id = id, .Type = found.Type, .Amount = found.Amount});
    }
    return mine;
}

void UpdateAtLogin(OwnFarm& farm, Dice& dice) {
    if (farm.player.Mine->Slots.empty() && Buildings::CountStanding(farm.player, "mine") > 0)
        farm.player.Mine = DrawField(farm, dice);
}

}  // namespace MineUtils
