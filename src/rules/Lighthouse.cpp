#include "rules/Lighthouse.h"

#include <algorithm>

#include "base/Dice.h"
#include "base/Lookup.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Orders.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/Inventory.h"
#include "rules/Rewards.h"
#include "rules/Timers.h"

namespace LighthouseUtils {

namespace {

// The row for the player's exact level, or null.
const Net::Static::LighthouseData* FindCarriage(const Farm& farm, std::int64_t carriage) {
    const auto& rows = farm.config.LighthouseDatas;
    const auto found =
        std::ranges::find_if(rows, [&](const auto& row) { return row.Order == carriage && row.Level == farm.player.Level; });
    return found == rows.end() ? nullptr : &*found;
}

}  // namespace

bool IsOpen(const Farm& farm) { return ProjectUtils::GetConstDouble(farm, "lighthouseEnable") >= 1; }

Phase PhaseOf(const Lighthouse& order, std::int64_t now) {
    // Other servers may send no boxes while the truck is away.
    if (!ProjectUtils::IsStarted(order.Arrival)) return order.Boxes.empty() ? Phase::None : Phase::Filling;
    return ProjectUtils::IsInProgress(order.Arrival, now) ? Phase::InTheWay : Phase::Back;
}
bool IsTimeUp(const Lighthouse& order, std::int64_t now) {
    return PhaseOf(order, now) == Phase::Filling && ProjectUtils::IsExpired(order.Expire, now);
}

// ---- trailers

std::int64_t CarriageCount(const Lighthouse& order) { return std::ssize(order.Boxes) / kBoxesInCarriage; }
std::int64_t CarriageFilledCount(const Lighthouse& order) { return order.Filled / kBoxesInCarriage; }

std::span<const LighthouseBox> BoxesOf(const Lighthouse& order, std::int64_t carriage) {
    if (carriage < 0 || carriage >= CarriageCount(order)) return {};
    return std::span(order.Boxes).subspan(std::size_t(carriage * kBoxesInCarriage), kBoxesInCarriage);
}

Train TrainOf(const Lighthouse& order) {
    const std::int64_t full = CarriageFilledCount(order);
    if (full > 0 && full >= CarriageCount(order)) return {full, true};
    return {full + 1, order.Filled % kBoxesInCarriage > 0};
}

bool CanFill(const Farm& farm) {
    const Lighthouse& order = *farm.player.Lighthouse;
    return PhaseOf(order, farm.now) == Phase::Filling &&
           std::ranges::any_of(BoxesOf(order, CarriageFilledCount(order)), [&](const LighthouseBox& box) {
               return !box.Filled && ProjectUtils::IsEnough(farm, {box.Type, box.Amount});
           });
}

// ---- rewards

Pay PayForCarriage(const Farm& farm, std::int64_t carriage) {
    const auto* row = FindCarriage(farm, carriage);
    return row ? Pay{row->Coins, row->Xp} : Pay{};
}

Pay PayForGoods(const Farm& farm, std::span<const LighthouseBox> boxes) {
    Pay pay;
    for (const LighthouseBox& box : boxes)
        if (const auto* product = farm.config.FindProduct(box.Type)) {
            pay.Coins += product->CoinsPrice * box.Amount;
            pay.Xp += product->XpPrice * box.Amount;
        }
    return pay;
}

Consum GetSkipPrice(const Farm& farm) {
    const std::int64_t left = ProjectUtils::GetTimeLeft(farm.player.Lighthouse->Arrival, farm.now);
    return {"ruby", Timers::SkipPrice(ProjectUtils::GetConstDouble(farm, "lighthouseAxelFactor"), left)};
}

// ---- random results, drawn by the server

Lighthouse DrawOrder(const Farm& farm, Dice& dice) {
    constexpr std::int64_t kLongest = 4;  // trailers
    Lighthouse order;
    const std::int64_t carriages = dice.Below(1, kLongest + 1);
    for (std::int64_t carriage = 0; carriage < carriages; ++carriage) {
        const auto* row = FindCarriage(farm, carriage);
        if (!row) break;
        std::vector<Net::Static::RewardElement> goods;
        for (const auto& one : row->Products)
            goods.push_back({.Type = one.Type, .Min = one.Min, .Max = one.Max, .Prob = one.Prob});
        goods = Rewards::MadeHere(farm, goods, kBoxesInCarriage);
        for (std::int64_t i = 0; i < kBoxesInCarriage; ++i) {
            const auto good = Rewards::Draw(farm, dice, goods);
            if (!good) return {};
            order.Boxes.push_back({.Type = good->Type, .Amount = good->Amount, .Order = std::ssize(order.Boxes)});
            if (goods.size() > 1) std::erase_if(goods, [&](const auto& one) { return one.Type == good->Type; });
        }
        order.SkipTime = row->SkipTime;
        order.RewardTime = row->RewardTime;
    }
    order.Expire = {farm.now, ProjectUtils::GetConstLong(farm, "orderTime_lighthouse")};
    return order;
}

void UpdateAtLogin(OwnFarm& farm, Dice& dice) {
    if (farm.player.Lighthouse->Boxes.empty() && Buildings::CountStanding(farm.player, "lighthouse") > 0)
        *farm.player.Lighthouse = DrawOrder(farm, dice);
    for (LighthouseBox& box : farm.player.Lighthouse->Boxes) {
        if (box.Filled || farm.config.FindProduct(box.Type)) continue;
        const Lighthouse others = DrawOrder(farm, dice);  // it may have only one trailer
        if (const auto* other = FindBy(others.Boxes, &LighthouseBox::Order, box.Order % kBoxesInCarriage))
            box.Type = other->Type, box.Amount = other->Amount;
    }
}

// The coins and experience that the window shows, and a surprise for each full trailer.
std::vector<Consum> DrawRewards(const Farm& farm, Dice& dice) {
    const Lighthouse& order = *farm.player.Lighthouse;
    std::vector<LighthouseBox> filled;
    std::ranges::copy_if(order.Boxes, std::back_inserter(filled), &LighthouseBox::Filled);
    Pay pay = PayForGoods(farm, filled);
    std::vector<Consum> surprises;
    for (std::int64_t carriage = 0; carriage < CarriageFilledCount(order); ++carriage) {
        const Pay more = PayForCarriage(farm, carriage);
        pay.Coins += more.Coins, pay.Xp += more.Xp;
        if (const auto find = Rewards::DrawGift(farm, dice, "lighthouse")) Inventory::AddTo(surprises, *find);
    }
    std::vector<Consum> rewards;
    if (pay.Coins > 0) rewards.push_back({"coins", pay.Coins});
    if (pay.Xp > 0) rewards.push_back({"xp", pay.Xp});
    rewards.insert(rewards.end(), surprises.begin(), surprises.end());
    return rewards;
}

}  // namespace LighthouseUtils
