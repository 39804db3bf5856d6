#pragma once

#include "game/map/BuildingBehaviour.h"

// The box that a friend has left for the player on his farm.
class FriendGiftBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;
    void Activate() override;
    bool WorksOnFriendFarm() const override { return true; }
};
