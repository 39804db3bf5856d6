#pragma once

#include "base/Owner.h"
#include "records/Buildings.h"

class Building;
class BuildingView;
namespace Net::Static {
struct BuildData;
}

// The map and its buildings.

// OnStart is true when the map has been built for the first time, false when something on it has changed.
struct E_GridGenerated {
    bool OnStart;
};
struct E_BuildingBuy {
    const Net::Static::BuildData* Kind;  // also when only its construction site stands
};
struct E_BuildingMove {
    Ref<::Building> Building;
};
struct E_BuildingDrag {
    Ref<::BuildingView> BuildingView;
};
struct E_DragProgressUpdate {
    float Progress;
};
struct E_BuildingRemove {
    std::shared_ptr<Net::AuthResponse::Build> BuildingData;
};
struct E_BuildingRepair {
    Ref<Building> NewBuilding;
};
struct E_BuildingBehaviourChangeState {
    Ref<::Building> Building;
};
struct E_DialogRepairOpen {
    Ref<Building> NewBuilding;
};
struct E_DialogSiteRepairOpen {
    Ref<Building> NewBuilding;
    bool FreeRepair;
};
struct E_InfoRemoveItemDisable {};
struct E_RegionBuy {};
