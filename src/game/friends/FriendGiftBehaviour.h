#pragma once

#include "game/map/BuildingBehaviour.h"

// The gift box for the player on a friend's farm.
class FriendGiftBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;
    void Activate() override;
    bool WorksOnFriendFarm() const override { return true; }
};
