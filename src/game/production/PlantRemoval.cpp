#include "game/production/PlantRemoval.h"

#include "base/Lookup.h"
#include "game/core/Global.h"
#include "game/map/Act.h"
#include "game/map/BuildingUtils.h"
#include "game/production/SlotUtils.h"
#include "game/services/AnalyticsManager.h"
#include "game/services/Resources.h"
#include "records/requests/Buildings.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

void RemovePlant(Building& building) {
    const Net::Static::BuildData& kind = *building.StaticData;
    const ReportedBuilding at = building;
    const auto bought = [at](const ProjectUtils::Consums& missing) {
        ReportBought(ActionGroup::plants_delete, missing, {.Building = at});
    };
    const auto removed = [&kind, at](const Outcome* outcome) {
        if (!outcome) return;
        ReportSpent(ActionGroup::area, ActionName::area_clean, kind.RemovePrices, {.Building = at});
        ReportGained(ActionGroup::plants_delete, ActionName::plants_delete, outcome->Gained, {.Building = at});
        auto* analytics = AnalyticsManager::Instance();
        if (analytics && Contains(Global::Instance()->AllPlantsBuildIDs(), kind.Id))
            analytics->Events_Buildings(ActionType::remove, ActionGroup::plant, kind, nullptr);
    };
    Act(Requests::BuildsRemoveFruitTree{.Bid = building.Id(), .T = kind.Id},
        {.From = SlotUtils::GetCenter(building),
         .CanDropLuckyCoin = building.Behavior && building.Behavior->CanDropLuckyCoin(),
         .Leaves = building,
         .Bought = bought},
        removed);
}
