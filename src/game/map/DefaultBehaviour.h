#pragma once

#include "game/map/BuildingBehaviour.h"

// What has nothing to say: a tap closes the windows. It is also the base of objects that show a short text above themselves.
class DefaultBehaviour : public BuildingBehaviour, public ICanRemoved {
 public:
    using BuildingBehaviour::BuildingBehaviour;
    void Activate() override;
    void OnMouseDown() override;
    void Remove(Callback<> endRemove, Callback<> failRemove) override;
    void ShowText(std::string_view text);
};
