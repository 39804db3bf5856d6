#pragma once

#include <optional>
#include <vector>

#include "engine/Object.h"
#include "game/map/BuildingBehaviour.h"

// A place on a bush where a bee can sit.
struct HoneyBushPlace {
    Ref<Object> Point;
    bool Reserved = false;  // a bee is on its way
    bool Busy = false;      // a bee sits there
    bool IsFree() const { return !Reserved && !Busy; }
};

// A bush from which bees collect nectar until it is empty. Then it can only be cleared away.
class HoneyBushBehaviour final : public BuildingBehaviour, public ICanRemoved {
 public:
    explicit HoneyBushBehaviour(::Building& building);

    std::vector<HoneyBushPlace> Places;
    std::optional<std::size_t> GetFreePlace() const;  // a random one
    void UpdateBeeState();                            // shows the bees that sit on the bush: they are part of its picture
    bool IsBearing() const;                           // whether it belongs to the player and has nectar left
    bool IsDry() const;

    void Activate() override;
    void ActivateOnLandForSale() override { Activate(); }
    void Remove() override;
    void Start() override { OneSecondUpdate(); }
    void OneSecondUpdate() override;

 private:
    bool _lastStatusDry = false;
};
