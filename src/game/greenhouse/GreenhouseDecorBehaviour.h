#pragma once

#include "game/map/StorableBehaviour.h"
#include "game/production/ToolTargets.h"

// A stand that shows the heaviest vegetable of a kind that the farm's owner has ever grown.
class GreenhouseDecorBehaviour final : public StorableBehaviour, public IHasRating {
 public:
    using StorableBehaviour::StorableBehaviour;
    void Start() override;
    void OpenRating() override;
};
