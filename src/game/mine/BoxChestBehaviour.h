#pragma once

#include <string_view>

#include "game/map/BuildingBehaviour.h"

// A crate from the deep. It has no lock: each tap takes some of what it holds, the last one also the crate.
class BoxChestBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    void Remove(Callback<> endRemove = {}, Callback<> failRemove = {});

    void Activate() override;
    void Start() override;

 private:
    void Taken();
};
