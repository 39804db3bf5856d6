#pragma once

#include "game/map/BuildingBehaviour.h"

// The present that lies on the own farm now and then.
class MyGiftBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;
    void Start() override;
    void Activate() override;
    void Remove();
};
