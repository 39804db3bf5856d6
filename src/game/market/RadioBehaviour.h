#pragma once

#include "game/map/BuildingBehaviour.h"

// Tom's radio: it tells what all players sell.
class RadioBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    bool BlockBuyItems = false;  // the offers are being asked for

    void Activate() override;
    void Start() override;
};
