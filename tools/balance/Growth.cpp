#include <algorithm>
#include <cstdlib>

#include "Farmer.h"
#include "base/Lookup.h"
#include "records/Buildings.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/requests/Buildings.h"
#include "records/requests/Player.h"
#include "records/requests/Production.h"
#include "records/requests/Progress.h"
#include "records/requests/Social.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Chests.h"
#include "rules/GuideSteps.h"
#include "rules/Kinds.h"
#include "rules/Obstacles.h"
#include "rules/Placing.h"
#include "rules/Repairs.h"

// Everything that extends the farm.
using namespace ProjectUtils;
using Net::Static::BuildData;

bool Farmer::LevelUp() {
    if (_account.Player.Level >= HighestLevel || !Do(Requests::PlayerLevelUp{}, kWindow)) return false;
    const std::int64_t level = _account.Player.Level;
    levels[level] = {_played, Now()};
    log.News.push_back("LEVEL " + std::to_string(level));
    Do(Requests::DailyBonusOnLevelUp{}, 0);
    return true;
}

void Farmer::LearnGuide() {
    constexpr std::string_view kLevel = "level_";
    for (const std::string_view step : kGuideSteps) {
        if (step.starts_with(kLevel) && std::atoi(step.substr(kLevel.size()).data()) > _account.Player.Level) return;
        Do(Requests::PlayerStep{std::string(step)}, 0);
    }
}

bool Farmer::Extend() {
    constexpr double kTight = 0.7;
    bool busy = false;
    const auto tell = [&](bool done, const std::string& news) {
        if (done) busy = true, log.News.push_back(news);
    };
    for (const StorageType storage : {StorageType::Barn, StorageType::Silo}) {
        const std::string name(Inventory::StorageName(storage));
        if (FillOf(storage) > kTight && Buildings::CountStanding(_account.Player, name))
            tell(Want(Requests::ConsumsUpgradeStorage{name}, kWindow, name), "+" + name);
    }
    for (const auto& region : Config().RegionDatas) {
        tell(Want(Requests::RegionUnlock{region.Id, true, false}, kWindow), "land" + region.Id + " paid");
        tell(Want(Requests::RegionUnlock{region.Id, false, true}, kWindow), "land" + region.Id + " papers");
    }
    const auto builds = _account.Player.Builds;
    for (const auto& build : builds) {
        const auto* kind = Config().FindBuild(build->Type);
        if (kind && (kind->Group == "yard" || kind->Group == "produce") && kind->Id != "field")
            tell(Do(Requests::SlotsBuy{build->Id}, kTap, build->Type), "+" + build->Type);
    }
    tell(Do(Requests::TradesBuySlot{false}, kTap), "+market");
    return busy;
}

// Leaves a free cell on each side of a large building if there is room for that.
std::optional<Placing::Tile> Farmer::PlaceFor(const BuildData& kind) {
    const Farm farm = TheFarm();
    for (const std::int64_t path : {kind.Width > 1 ? 1 : 0, 0}) {
        BuildData wide = kind;
        wide.Width += 2 * path, wide.Height += 2 * path;
        for (const auto& region : farm.config.RegionDatas)
            if (Placing::IsUsable(farm, region))
                for (const auto& area : region.Areas)
                    for (std::int64_t x = area.X; x < area.X + area.Width; ++x)
                        for (std::int64_t y = area.Y; y < area.Y + area.Height; ++y)
                            if (!Placing::MayStand(farm, wide, x - path, y - path)) return Placing::Tile{x, y};
    }
    return {};
}

// If there is no room for a building, puts decorations into storage until there is.
bool Farmer::Put(const BuildData& kind) {
    auto place = PlaceFor(kind);
    const auto builds = _account.Player.Builds;
    for (auto build = builds.begin(); !place && !Kinds::Of(kind).CanBeStored && build != builds.end(); ++build)
        if (Do(Requests::BuildsPickupDecor{{(*build)->Id, 0, (*build)->Type}}, kTap)) place = PlaceFor(kind);
    if (place) return Do(Requests::BuildBuy{place->x, place->y, kind.Id}, kWindow, kind.Group);
    _crowded = _account.Player.Builds.size();
    log.News.push_back("NO ROOM for " + kind.Id);
    return false;
}

bool Farmer::Build() {
    constexpr std::string_view kGroups[] = {"produce", "yard",     "hive",       "flower",  "fruit_tree",
                                            "market",  "sprinkle", "greenhouse", "catalyst"};
    const auto builds = _account.Player.Builds;
    for (const auto& build : builds) {
        const auto* kind = Config().FindBuild(build->Type);
        if (!kind || (kind->Group != "site" && kind->Group != "repair") || Leaves(*kind)) continue;
        const std::string made = Repairs::ReplacerOf(TheFarm(), *build);
        if (kind->Group == "site" ? Want(Requests::BuildsReplaceBuildingSite{{build->Id, 0, build->Type}}, kWindow, made)
                                  : Want(Requests::BuildsRepairBuilding{{build->Id, 0, build->Type}}, kWindow, made)) {
            log.News.push_back(made);
            return true;
        }
    }
    for (const BuildData& kind : Config().BuildDatas) {
        Placing::Offer offer;
        if (!Contains(kGroups, kind.Group) || Leaves(kind) || Placing::MayBuy(TheFarm(), kind, offer) || !HasAll({offer.Price}))
            continue;
        if (_crowded == _account.Player.Builds.size() || !Put(kind)) continue;
        log.News.push_back("(" + kind.Id + ")");
        return true;
    }
    return false;
}

// Doesn't use tools that something else needs.
bool Farmer::Clear() {
    const auto builds = _account.Player.Builds;
    for (const auto& build : builds) {
        const auto* kind = Config().FindBuild(build->Type);
        if (!kind || Leaves(*kind) ||
            std::ranges::any_of(kind->RemovePrices, [&](const auto& tool) { return _lacking.contains(tool.Type); }))
            continue;
        if (ObstacleUtils::IsWildPlant(*kind) || ObstacleUtils::IsGrass(*kind)) {
            if (Want(Requests::BuildsRemoveEnvironmentObject{{build->Id, 0, build->Type}}, kTap)) return true;
        } else if (Kinds::Of(*kind).DriesUp && Want(Requests::BuildsRemoveFruitTree{{build->Id, 0, build->Type}}, kTap)) {
            return true;
        }
    }
    return false;
}

bool Farmer::OpenChests() {
    const auto builds = _account.Player.Builds;
    return std::any_of(builds.begin(), builds.end(), [&](const auto& build) {
        const auto* kind = Config().FindBuild(build->Type);
        if (!kind || kind->Group != "chest" || Leaves(*kind)) return false;
        if (!ChestUtils::HasLock(*kind)) return Do(Requests::BuildsRemoveSubmarineBox{{build->Id, 0, build->Type}}, kTap);
        return Do(Requests::BuildsRemoveChest{{build->Id, 0, build->Type}}, kTap, build->Type) ||
               Do(Requests::SlotsOpenChest{build->Id, false}, kTap) || Do(Requests::SlotsOpenChest{build->Id, true}, kTap);
    });
}

// Sometimes buys the best decoration that costs only a small part of the coins.
bool Farmer::Decorate() {
    constexpr std::int64_t kPart = 20, kPause = 600;  // the price is at most 1/kPart of the coins; seconds between two purchases
    if (_played < _nextDecor || _crowded == _account.Player.Builds.size()) return false;
    const BuildData* best = nullptr;
    std::int64_t most = 0;
    for (const BuildData& kind : Config().BuildDatas) {
        Placing::Offer offer;
        if (Kinds::Of(kind).ShopTab != Kinds::ShopTab::Decor || Placing::MayBuy(TheFarm(), kind, offer)) continue;
        const std::int64_t price = offer.Stored ? Owned("coins") : offer.Price.Type == "coins" ? offer.Price.Amount : 0;
        if (price > most && (offer.Stored || price <= Owned("coins") / kPart)) best = &kind, most = price;
    }
    _nextDecor = _played + kPause;
    return best && Put(*best);
}
