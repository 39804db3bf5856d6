#pragma once

#include "game/map/BuildingBehaviour.h"

// The sign on land that is for sale.
class SellPlateBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;
    void Activate() override;
};
