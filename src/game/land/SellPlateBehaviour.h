#pragma once

#include <optional>

#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"

// The sign on land that is for sale. A bubble above it shows when the player has everything that the land costs.
class SellPlateBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;
    void Activate() override;
    void ActivateOnLandForSale() override { Activate(); }
    void OneSecondUpdate() override;

 private:
    std::optional<AttentionSign> _sign;  // made when the player can pay for the first time
};
