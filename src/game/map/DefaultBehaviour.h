#pragma once

#include "game/map/BuildingBehaviour.h"

// For objects without a function of their own: a tap only closes the windows.
class DefaultBehaviour : public BuildingBehaviour, public ICanRemoved {
 public:
    using BuildingBehaviour::BuildingBehaviour;
    void Activate() override;
    void OnMouseDown() override;
    void Remove() override;
};
