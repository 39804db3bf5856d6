#pragma once

#include <optional>

#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"

// The sign on land that is for sale. A bubble above it tells when the player has all that it costs.
class SellPlateBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;
    void Activate() override;
    void OneSecondUpdate() override;

 private:
    std::optional<AttentionSign> _sign;  // from the first time that he has
};
