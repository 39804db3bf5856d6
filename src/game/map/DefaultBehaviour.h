#pragma once

#include "game/map/BuildingBehaviour.h"

// For objects without a function of their own: a tap closes the windows and plays the object's touch animation, if it has one.
class DefaultBehaviour : public BuildingBehaviour, public ICanRemoved {
 public:
    using BuildingBehaviour::BuildingBehaviour;
    void Activate() override;
    void OnMouseDown() override;
    void Remove() override;
};
