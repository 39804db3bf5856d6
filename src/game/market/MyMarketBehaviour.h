#pragma once

#include <optional>

#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"

// The player's market stall. It shows a bubble when something has been sold.
class MyMarketBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    void CheckIfSellAny();

    void Activate() override;
    void Start() override;
    void OneSecondUpdate() override { CheckIfSellAny(); }

 private:
    void OnMarketBuy();

    std::optional<AttentionSign> _sign;
};
