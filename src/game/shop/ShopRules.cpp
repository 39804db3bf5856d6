#include "game/shop/ShopRules.h"

#include <algorithm>

#include "base/Lookup.h"
#include "game/core/DataStoreManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/map/BehaviourTable.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingUtils.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Progress.h"
#include "rules/Seasons.h"

namespace ShopRules {

using Net::Static::BuildData;
using Ids = std::vector<std::string>;

namespace {

// The kinds from the list for which `holds` returns true, sorted by level and id.
template <class Holds>
Kinds Sorted(const Ids& ids, Holds&& holds) {
    Kinds kinds;
    for (const std::string& id : ids)
        if (const BuildData* kind = BuildingUtils::GetBuildData(id); kind && holds(*kind) && !Contains(kinds, kind))
            kinds.push_back(kind);
    std::stable_sort(kinds.begin(), kinds.end(), [](const BuildData* a, const BuildData* b) {
        const std::int64_t first = Buildings::NeededLevel(*a), second = Buildings::NeededLevel(*b);
        return first != second ? first < second : a->Id < b->Id;
    });
    return kinds;
}

bool IsSalable(const BuildData& kind) { return kind.Salable; }

// Decorations for sale, and from the player's storage: vegetables and decorations of other seasons.
Kinds Decors() {
    const Global& global = *Global::Instance();
    const Farm farm = MyFarm();
    const auto* season = SeasonUtils::IsPlayerSeasonActive(farm) ? SeasonUtils::GetActiveSeasonData(farm) : nullptr;
    Ids ids = Global::Instance()->AllDecorBuildIDs();
    for (const auto& [id, amount] : global.Total_Consums)
        if (amount > 0) ids.push_back(id);
    return Sorted(ids, [&](const BuildData& kind) {
        if (kind.Salable && Contains(Global::Instance()->AllDecorBuildIDs(), kind.Id)) return true;
        const bool elsewhere = season && kind.SeasonId == season->Id;
        return ProjectUtils::IsEnough(kind.Id, 1) &&
               (Contains(Global::Instance()->AllVegetableBuildIDs(), kind.Id) || (!kind.SeasonId.empty() && !elsewhere));
    });
}

}  // namespace

Kinds Content(ShopSection section) {
    Global& global = *Global::Instance();
    switch (section) {
        case ShopSection::BUILDINGS: return Sorted(global.AllBuildingBuildIDs(), IsSalable);
        case ShopSection::PLANTS: return Sorted(global.AllPlantsBuildIDs(), IsSalable);
        case ShopSection::DECORS: return Decors();
        case ShopSection::SEASON_DECORS: return Sorted(global.CurrentDecorBuildIDs(), [](const BuildData&) { return true; });
        case ShopSection::FLAGS: break;
    }
    Kinds flags;
    for (const std::string& id : global.AllFlagsBuildIDs()) flags.push_back(BuildingUtils::GetBuildData(id));
    return flags;
}

std::int64_t Owned(std::string_view kind) { return Buildings::Count(FarmOnScreen().player, kind); }

std::vector<const Net::AuthResponse::Build*> Withered(std::string_view kind) {
    const Farm farm = FarmOnScreen();
    std::vector<const Net::AuthResponse::Build*> withered;
    for (const auto& build : farm.player.Builds)
        if (build->Type == kind && !Buildings::MayRemoveFruitTree(farm, *build)) withered.push_back(build.get());
    return withered;
}

bool IsDecoration(const BuildData& kind) {
    Global& global = *Global::Instance();
    return Contains(global.AllDecorBuildIDs(), kind.Id) || Contains(global.AllSeasonDecorBuildIDs(), kind.Id) ||
           Contains(global.AllFlagsBuildIDs(), kind.Id);
}

int CountNew(ShopSection section) {
    Global& global = *Global::Instance();
    const std::int64_t level = MyFarm().player.Level;
    const auto* seen = DataStoreManager::Instance().Data();
    const auto unseen = [&](const std::string& id) { return seen && !Contains(seen->NewItemViewed, id); };
    if (section == ShopSection::BUILDINGS || section == ShopSection::PLANTS) {
        const Ids& ids = section == ShopSection::BUILDINGS ? global.AllBuildingBuildIDs() : global.AllPlantsBuildIDs();
        return int(std::count_if(ids.begin(), ids.end(), [&](const std::string& id) {
            const BuildData& kind = *BuildingUtils::GetBuildData(id);
            const auto* price = IsUpcoming(kind) ? nullptr : ProjectUtils::GetNewBuildingPrice(kind);
            return price && price->Level <= level && Owned(id) < price->Limit;
        }));
    }
    const Kinds kinds = Content(section);
    return int(std::count_if(kinds.begin(), kinds.end(), [&](const BuildData* kind) {
        const auto sold = [&](const auto& price) { return price.Level > 0 && price.Level <= level; };
        return unseen(kind->Id) && (section == ShopSection::FLAGS || std::any_of(kind->Prices.begin(), kind->Prices.end(), sold));
    }));
}

}  // namespace ShopRules
