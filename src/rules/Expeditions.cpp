#include "rules/Expeditions.h"

#include <algorithm>
#include <iterator>
#include <map>

#include "base/Dice.h"
#include "base/Lookup.h"
#include "records/Buildings.h"
#include "records/Player.h"
#include "records/static/Orders.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/Inventory.h"
#include "rules/Placing.h"
#include "rules/Rewards.h"
#include "rules/Timers.h"

namespace ExpeditionUtils {

using Net::AuthResponse::Box;

namespace {

constexpr std::size_t kTiles = std::size(Placing::kSubmarineDropTiles);

bool IsChest(const Consum& reward) { return reward.Type.find("chest") != std::string::npos; }

// The text key for the watch with that number: exped.<kind>.1 and so on in turn. Watches are counted over all voyages, so that
// texts don't repeat soon.
std::string StoryOf(std::string_view kind, std::int64_t watch) {
    static constexpr std::pair<std::string_view, int> kCount[] = {{"note", 14},      {"fail", 6},       {"drop", 6},
                                                                  {"drop.chest", 2}, {"drop.coins", 3}, {"drop.xp", 3}};
    const int count = std::ranges::find(kCount, kind, &std::pair<std::string_view, int>::first)->second;
    return "exped." + std::string(kind) + "." + std::to_string(watch % count + 1);
}

}  // namespace

Phase PhaseOf(const Expedition& expedition, std::int64_t now) {
    if (!expedition.Timer) return Phase::None;
    if (!ProjectUtils::IsStarted(*expedition.Timer)) return expedition.Comeback ? Phase::None : Phase::StayHome;
    const bool under = ProjectUtils::IsInProgress(*expedition.Timer, now);
    if (expedition.Comeback) return under ? Phase::InComeback : Phase::InHome;
    return under ? Phase::InSearching : Phase::InWaiting;
}

const Box* FindBox(const Expedition& expedition, std::int64_t order) { return FindBy(expedition.Boxes, &Box::Order, order); }

std::int64_t FilledTime(const Expedition& expedition) {
    std::int64_t seconds = 0;
    for (const Box& box : expedition.Boxes) seconds += box.Filled ? box.Time : 0;
    return seconds;
}

bool CanFill(const Farm& farm) {
    const Expedition& expedition = *farm.player.Expedition;
    return PhaseOf(expedition, farm.now) == Phase::StayHome && std::ranges::any_of(expedition.Boxes, [&](const Box& box) {
               return !box.Filled && ProjectUtils::IsEnough(farm, box.Price);
           });
}

std::vector<const Note*> NotesSoFar(const Expedition& expedition, std::int64_t now) {
    std::vector<const Note*> notes;
    if (!expedition.Timer) return notes;
    for (const Note& note : expedition.Notes)
        if (expedition.Comeback || now >= expedition.Timer->StartTime + note.Time) notes.push_back(&note);
    std::ranges::stable_sort(notes, {}, &Note::Time);
    return notes;
}

const Net::AuthResponse::Build* FirstAshore(const Farm& farm) {
    for (const Placing::Tile& tile : Placing::kSubmarineDropTiles)
        for (const auto& build : farm.player.Builds)
            if (build->X == tile.x && build->Y == tile.y && Buildings::KindOf(farm, *build)) return build.get();
    return nullptr;
}

Haul HaulOf(const Expedition& expedition) {
    Haul haul{{{"xp", 0}, {"coins", 0}}, {}};
    std::vector<std::string> chests;
    std::vector<Consum> goods;
    for (const Note& note : expedition.Notes) {
        const auto paid = std::ranges::find(haul.Purse, note.Reward.Type, &Consum::Type);
        if (note.Reward.Type.empty()) continue;
        if (paid != haul.Purse.end())
            paid->Amount += note.Reward.Amount;
        else if (IsChest(note.Reward))
            chests.push_back(note.Reward.Type);
        else
            goods.push_back(note.Reward);
    }
    chests.resize(std::min(chests.size(), goods.empty() ? kTiles : kTiles - 1));
    const std::size_t crates = kTiles - chests.size(), share = crates ? (goods.size() + crates - 1) / crates : 0;
    for (auto next = goods.begin(); next != goods.end();) {
        const auto end = next + std::min(std::ptrdiff_t(share), goods.end() - next);
        haul.Ashore.push_back({"box_chest", {next, end}});
        next = end;
    }
    for (const std::string& chest : chests) haul.Ashore.push_back({chest});
    std::erase_if(haul.Purse, [](const Consum& sum) { return sum.Amount == 0; });
    return haul;
}

Expedition DrawBoxes(const Farm& farm, Dice& dice) {
    std::map<std::int64_t, const Net::Static::BoxData*> rows;  // by Order: the row with the highest reached level
    for (const auto& row : farm.config.BoxDatas) {
        auto& best = rows[row.Order];
        if (row.Level <= farm.player.Level && (!best || row.Level > best->Level)) best = &row;
    }
    Expedition next;
    next.Timer.emplace();
    for (const auto& [order, row] : rows)
        if (const auto price = row ? Rewards::Draw(farm, dice, Rewards::MadeHere(farm, row->Prices, 1)) : std::nullopt)
            next.Boxes.push_back({.Price = *price, .Time = row->Time, .Order = order});
    return next;
}

void UpdateAtLogin(OwnFarm& farm, Dice& dice) {
    if (farm.player.Expedition->Boxes.empty() && Buildings::CountStanding(farm.player, "submarine_pier") > 0)
        *farm.player.Expedition = DrawBoxes(farm, dice);
    for (Box& box : farm.player.Expedition->Boxes) {
        if (box.Filled || farm.config.FindProduct(box.Price.Type)) continue;
        const Expedition others = DrawBoxes(farm, dice);
        if (const Box* other = FindBox(others, box.Order)) box.Price = other->Price;
    }
}

Expedition DrawVoyage(const Farm& farm, Dice& dice) {
    constexpr double kLuck = 0.7;  // the chance of a find in each search but the first, which always finds something
    Expedition voyage = *farm.player.Expedition;
    // The voyage is divided into watches of the length of the shortest box. Each has one note and one search.
    const std::int64_t watchTime = std::max<std::int64_t>(60, std::ranges::min(voyage.Boxes, {}, &Box::Time).Time);
    voyage.Timer = {farm.now, FilledTime(voyage)};
    voyage.Notes = {{.Message = "exped.start"}};
    const auto* finds = Rewards::FindGift(farm, "expedition");
    std::int64_t story = ProjectUtils::GetPlayerCustomLong(farm.player, Custom::ExpeditionWatches);
    std::size_t chests = 0;
    for (std::int64_t watch = 0; watch < voyage.Timer->Duration; watch += watchTime) {
        const std::int64_t end = std::min(watch + watchTime, voyage.Timer->Duration), half = (watch + end) / 2;
        voyage.Notes.push_back({.Time = dice.Below(watch + 1, half), .Message = StoryOf("note", story)});
        Note find{.Time = dice.Below(half, end), .IsDrop = true};
        if (finds && (watch == 0 || dice.Share() < kLuck))
            find.Reward = Rewards::Draw(farm, dice, finds->Gifts).value_or(Consum{});
        if (IsChest(find.Reward) && ++chests >= kTiles) find.Reward = {};  // keep the last tile free for a crate
        const std::string& type = find.Reward.Type;
        find.Message = StoryOf(type.empty()                      ? "fail"
                               : IsChest(find.Reward)            ? "drop.chest"
                               : type == "coins" || type == "xp" ? "drop." + type
                                                                 : "drop",
                               story++);
        voyage.Notes.push_back(std::move(find));
    }
    return voyage;
}

}  // namespace ExpeditionUtils
