#include "game/map/StorableBehaviour.h"

#include "game/core/EventManager.h"
#include "game/core/events/MapEvents.h"
#include "game/map/Act.h"
#include "game/map/ActionPanel.h"
#include "game/map/BuildingView.h"
#include "game/map/RegionGate.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "records/requests/Buildings.h"
#include "rules/Buildings.h"
#include "rules/Kinds.h"

void StorableBehaviour::Activate() {
    Windows::CloseAll();
    View().SetSkeletonPlayAnimation("touch", false);
    const RegionGate gate{.Level = Buildings::NeededLevel(*StaticData()), .LevelText = "build.storeLevel"};
    if (gate.Passes(View())) OpenActions();
}

void StorableBehaviour::OpenActions() {
    Select();
    ActionPanel::Show(Building);
    StayInView();
}

void StorableBehaviour::Remove() {
    const bool fence = Kinds::Of(*StaticData()).Joins;
    Act(Requests::BuildsPickupDecor{{.Bid = Building.Id(), .T = Building.Type()}},
        {.From = View().Host().WorldPosition() + View().CenterObject, .Leaves = Building}, [fence](const Outcome* outcome) {
            // Fences beside it no longer join with it.
            if (outcome && fence) EventManager::TriggerEvent(E_GridGenerated{.OnStart = false});
        });
}
