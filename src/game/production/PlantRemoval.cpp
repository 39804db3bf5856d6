#include "game/production/PlantRemoval.h"

#include <algorithm>

#include "game/core/Global.h"
#include "game/map/BuildingUtils.h"
#include "game/map/Removal.h"
#include "game/map/Replacement.h"
#include "game/production/Report.h"
#include "records/static/Static.h"

using ProjectUtils::Consums;

namespace {

void Removed(Building& building, const std::string& reply) {
    const auto& kind = *building.StaticData;
    const Consums rewards = ConsumeUtils::GetConsumList(reply);
    Report(ActionType::spent, ActionGroup::area, ActionName::area_clean, kind.Id, kind.RemovePrices);
    Report(ActionType::get, ActionGroup::plants_delete, ActionName::plants_delete, kind.Id, rewards);
    const auto& plants = Global::Instance()->AllPlantsBuildIDs();
    auto* analytics = AnalyticsManager::Instance();
    if (analytics && std::find(plants.begin(), plants.end(), kind.Id) != plants.end())
        analytics->Events_Buildings(ActionType::remove, ActionGroup::plant, kind, &building);
    CompleteRemoval(building, {.Price = kind.RemovePrices,
                               .Rewards = rewards,
                               .Replacer = building.ReplacerID(),
                               .CanDropLuckyCoin = building.Behavior && building.Behavior->CanDropLuckyCoin()});
}

}  // namespace

void RemovePlant(Building& building, Callback<> endRemove, Callback<> failRemove) {
    const auto bought = [kind = building.Type()](const Consums& missing) {
        for (const auto& one : missing) {
            const Consums rubies{{"ruby", ProjectUtils::GetConsumRubyPrice(one)}};
            Report(ActionType::spent, ActionGroup::plants_delete, ActionName::add_res, kind, rubies, one.Type);
            Report(ActionType::get, ActionGroup::plants_delete, ActionName::add_res, kind, {one});
        }
    };
    const auto removed = [&building, endRemove](const std::string& reply) {
        Removed(building, reply);
        endRemove();
    };
    RequestRemoval(building, {building.StaticData->RemovePrices, BuildingUtils::RemoveFruitTree, bought}, removed, failRemove);
}
