#pragma once

#include <optional>

#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"

// The catalyst speeds up the production of a product for a while. A sign above it shows that the player still has to choose the
// product.
class CatalystBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    void Activate() override;
    void Start() override;

 private:
    void UpdateAlert();
    std::optional<AttentionSign> _sign;
};

void OpenCatalyst(Building& catalyst);
