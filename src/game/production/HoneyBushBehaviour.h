#pragma once

#include <optional>
#include <vector>

#include "engine/Object.h"
#include "game/map/BuildingBehaviour.h"

// Where a bee can sit on a bush.
struct HoneyBushPlace {
    Ref<Object> Point;
    bool Reserved = false;  // one is on its way
    bool Busy = false;      // one sits there
    bool IsFree() const { return !Reserved && !Busy; }
};

// A bush from which bees fetch nectar, until it has given all of it. Then it can only be cleared away.
class HoneyBushBehaviour final : public BuildingBehaviour, public ICanRemoved {
 public:
    explicit HoneyBushBehaviour(::Building& building);

    std::vector<HoneyBushPlace> Places;
    std::optional<std::size_t> GetFreePlace() const;  // one of them by chance
    void UpdateBeeState();                            // bees that sit are part of the bush's picture
    bool IsBearing() const;                           // it is the player's, and has nectar
    bool IsDry() const;

    void Activate() override;
    void Remove() override;
    void Start() override { OneSecondUpdate(); }
    void OneSecondUpdate() override;

 private:
    bool _lastStatusDry = false;
};
