#include <algorithm>

#include "Farmer.h"
#include "records/Greenhouse.h"
#include "records/Player.h"
#include "records/Sea.h"
#include "records/requests/Greenhouse.h"
#include "records/requests/Sea.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Greenhouse.h"
#include "rules/Lighthouse.h"
#include "rules/Mine.h"
#include "rules/Tickets.h"

// The mine, the lighthouse and the submarine, and the greenhouse.

bool Farmer::Dig() {
    constexpr std::int64_t kKept = 8;  // tools that are kept for clearing land; jackhammers are only for the mine
    if (Do(Requests::MineComplete{}, kWindow)) return true;
    for (const auto& tool : MineUtils::kTools)
        if (Owned(std::string(tool.product)) > (tool.product == "jackhammer" ? 0 : kKept) &&
            !_lacking.contains(std::string(tool.product)) && Do(Requests::MineAdd{std::string(tool.product)}, kWindow))
            return true;
    if (!_account.Player.Mine->Started) return false;
    const std::int64_t first = _world.dice.Below(0, MineUtils::kCells);
    for (std::int64_t i = 0; i < MineUtils::kCells; ++i) {
        const auto& cells = _account.Player.Mine->Slots;
        if (Do(Requests::MineOpen{cells[std::size_t(first + i) % cells.size()].Id}, kTap)) return true;
    }
    return false;
}

bool Farmer::LoadBoxes() {
    bool busy = false;
    const auto truck = _account.Player.Lighthouse->Boxes;
    for (std::int64_t i = 0; i < std::ssize(truck); ++i)
        busy |= (CanSpare({{truck[std::size_t(i)].Type, truck[std::size_t(i)].Amount}}) &&
                 Do(Requests::LighthouseFill{i, false}, kTap)) ||
                Do(Requests::LighthouseFill{i, true}, kTap);
    const auto submarine = _account.Player.Expedition->Boxes;
    for (const auto& box : submarine)
        busy |= (CanSpare({box.Price}) && Do(Requests::ExpeditionFill{box.Order, false}, kTap)) ||
                Do(Requests::ExpeditionFill{box.Order, true}, kTap);
    const auto isFull = [](const auto& boxes) { return std::ranges::all_of(boxes, [](const auto& box) { return box.Filled; }); };
    const auto& waiting = *_account.Player.Lighthouse;  // it also leaves when its time is up, with whatever it has
    if (LighthouseUtils::IsTimeUp(waiting, _clock.Now()) || (!truck.empty() && isFull(waiting.Boxes)))
        busy |= Do(Requests::LighthouseStart{}, kTap);
    if (!submarine.empty() && isFull(_account.Player.Expedition->Boxes)) busy |= Do(Requests::ExpeditionStart{}, kTap);
    return busy;
}

bool Farmer::Tend() {
    constexpr std::int64_t kAnswers = 4;
    bool busy = false;
    const auto greenhouses = _account.Player.Vegetables->Greenhouses;
    for (const auto& house : greenhouses) {
        const std::int64_t bid = house->Bid;
        busy |= Do(Requests::GreenhouseGenerateRewards{bid}, kWindow);
        if (Do(Requests::GreenhouseCollectVegetable{bid}, kWindow)) busy = true, log.News.push_back("giant vegetable");
        for (const auto& product : Config().ProductDatas)
            if (product.Group == "seeds" && Owned(product.Id) > 0)
                busy |= Do(Requests::GreenhousePlantVegetable{bid, product.Id}, kWindow);
        if (Want(Requests::GreenhouseUpgrade{bid}, kWindow)) busy = true, log.News.push_back("+greenhouse");
        if (!GreenhouseUtils::IsGrowing(*house, _clock.Now())) continue;
        for (std::int64_t answer = 0; answer < kAnswers; ++answer)
            busy |= Do(Requests::GreenhouseResolveEvent{bid, answer}, kWindow);
        for (std::int64_t slot = 0; slot < std::ssize(house->Boosters); ++slot)
            busy |= Do(Requests::GreenhouseUseBooster{bid, slot}, kTap);
        if (house->Energy.Current < house->Energy.Max / 2)
            for (const std::string_view water : GreenhouseUtils::kWaterPacks)
                busy |= Do(Requests::GreenhouseRefillEnergy{bid, std::string(water)}, kTap);
    }
    return busy;
}
