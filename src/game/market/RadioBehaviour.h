#pragma once

#include "game/map/BuildingBehaviour.h"

// Tom's radio, where players buy from all other players.
class RadioBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    bool BlockBuyItems = false;  // the offers are being loaded

    void Activate() override;
    void Start() override;
};
