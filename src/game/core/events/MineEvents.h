#pragma once

#include "base/Owner.h"
#include "records/Buildings.h"

class Building;

// The mine, the cave, the tunnel road and chests.
struct E_OpenChest {
    Ref<::Building> Building;
    bool Fast;
};
struct E_ChestUnlockComplete {
    std::shared_ptr<Net::AuthResponse::Build> BuildingData;
};
struct E_TunnelRoadOrderComplete {};
