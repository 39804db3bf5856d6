#pragma once

#include "game/map/BuildingBehaviour.h"

// The gift box that appears on the player's own farm now and then. A tap opens it.
class MyGiftBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;
    void Start() override;
    void Activate() override;
    void Remove();
};
