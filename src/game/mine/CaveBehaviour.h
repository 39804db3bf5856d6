#pragma once

#include <optional>

#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"

// The ruby cave: a tap collects the rubies of the day, or opens the window in which it is rented.
class CaveBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    void Activate() override;
    void Start() override;
    void OneSecondUpdate() override;

 private:
    void GetReward();

    std::optional<AttentionSign> _sign;
};
