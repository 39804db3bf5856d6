#include "game/production/PlantRemoval.h"

#include "game/map/Act.h"
#include "game/map/BuildingBehaviour.h"
#include "game/production/SlotUtils.h"
#include "game/services/Resources.h"
#include "records/requests/Buildings.h"

void RemovePlant(Building& building) {
    Act(Requests::BuildsRemoveFruitTree{{.Bid = building.Id(), .T = building.Type()}},
        {.From = SlotUtils::GetCenter(building),
         .CanDropLuckyCoin = building.Behavior && building.Behavior->CanDropLuckyCoin(),
         .Leaves = building});
}
