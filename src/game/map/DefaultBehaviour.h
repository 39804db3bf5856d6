#pragma once

#include "game/map/BuildingBehaviour.h"

// What has nothing to say: a tap closes the windows.
class DefaultBehaviour : public BuildingBehaviour, public ICanRemoved {
 public:
    using BuildingBehaviour::BuildingBehaviour;
    void Activate() override;
    void OnMouseDown() override;
    void Remove() override;
};
