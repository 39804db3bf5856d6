#pragma once

#include <string_view>

#include "game/map/Act.h"
#include "game/map/BuildingBehaviour.h"

// A box that the submarine has brought. It has no lock: each tap takes some of its goods, and the last one removes the box.
class BoxChestBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    void Remove();

    void Activate() override;
    void Start() override;

 private:
    Routine Shaking();
    Routine Opening(std::shared_ptr<const Acting> asked);

    Ref<RoutineTask> _shakes;
};
