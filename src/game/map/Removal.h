#pragma once

#include "game/core/Inventory.h"
#include "game/map/BuildingUtils.h"

// Something on the farm is to go, and that costs something.
struct RemovalRequest {
    ProjectUtils::Consums Price;
    void (*Send)(Building*, Reply, Failure) = BuildingUtils::RepairBuilding;
    Callback<const ProjectUtils::Consums&> Bought = {};  // what the player lacked and bought for it
};

// Takes the price and asks the server. Who lacks something is offered to buy it first, and then it goes on. `removed` gets the
// reply; CompleteRemoval comes next. On every other way out exactly what was taken is back, and `failed` is called. While a
// removal of the building is under way, another one fails at once.
void RequestRemoval(Building& building, RemovalRequest request, Reply removed, Callback<> failed = {});
