#pragma once

#include "game/map/StorableBehaviour.h"
#include "game/production/ToolTargets.h"

// A stand for the best vegetable of a kind that the player has ever grown.
class GreenhouseDecorBehaviour final : public StorableBehaviour, public IHasRating {
 public:
    using StorableBehaviour::StorableBehaviour;
    void Start() override;
    void OpenRating() override;
};
