#include "game/production/PlantRemoval.h"

#include "base/Lookup.h"
#include "game/core/Global.h"
#include "game/map/BuildingUtils.h"
#include "game/map/Removal.h"
#include "game/map/Replacement.h"
#include "game/services/AnalyticsManager.h"
#include "game/services/Resources.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

using ProjectUtils::Consums;

namespace {

void Removed(Building& building, const std::string& reply) {
    const auto& kind = *building.StaticData;
    const Consums rewards = ConsumeUtils::GetConsumList(reply);
    ReportSpent(ActionGroup::area, ActionName::area_clean, kind.RemovePrices, {.Building = building});
    ReportGained(ActionGroup::plants_delete, ActionName::plants_delete, rewards, {.Building = building});
    const auto& plants = Global::Instance()->AllPlantsBuildIDs();
    auto* analytics = AnalyticsManager::Instance();
    if (analytics && Contains(plants, kind.Id))
        analytics->Events_Buildings(ActionType::remove, ActionGroup::plant, kind, &building);
    CompleteRemoval(building, {.Price = kind.RemovePrices,
                               .Rewards = rewards,
                               .Replacer = building.ReplacerID(),
                               .CanDropLuckyCoin = building.Behavior && building.Behavior->CanDropLuckyCoin()});
}

}  // namespace

void RemovePlant(Building& building, Callback<> endRemove, Callback<> failRemove) {
    const auto bought = [at = ReportedBuilding(building)](const Consums& missing) {
        ReportBought(ActionGroup::plants_delete, missing, {.Building = at});
    };
    const auto removed = [&building, endRemove](const std::string& reply) {
        Removed(building, reply);
        endRemove();
    };
    RequestRemoval(building, {building.StaticData->RemovePrices, BuildingUtils::RemoveFruitTree, bought}, removed, failRemove);
}
