#pragma once

#include <string_view>

#include "game/map/Act.h"
#include "game/map/BuildingBehaviour.h"

// A crate from the deep. It has no lock: each tap takes some of what it holds, the last one also the crate.
class BoxChestBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    void Remove();

    void Activate() override;
    void Start() override;

 private:
    Routine Opening(std::shared_ptr<const Acting> asked);
};
