#pragma once

#include "game/map/BuildingBehaviour.h"

// Grass that has grown on a free cell. A tap cuts it.
class GrassBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;
    void Activate() override;
    void Remove();
};
