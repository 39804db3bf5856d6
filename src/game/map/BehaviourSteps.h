#pragma once

#include <vector>

#include "base/Owner.h"
#include "game/map/BehaviourTable.h"

// Runs the steps of the behaviours that have some.
class BehaviourSteps {
 public:
    void Add(BuildingBehaviour& behaviour, const BehaviourRow::Class& steps);
    void Frame();

 private:
    struct Watched {
        Ref<BuildingBehaviour> behaviour;
        bool seen = true;
    };
    std::vector<Ref<BuildingBehaviour>> _updates, _ticks;
    std::vector<Watched> _watched;  // who wants to know whether it is in sight
    float _due = 0;                 // ticks that the time has brought
    std::size_t _next = 0;          // whose turn it is: all get theirs within a second, few in any frame
};
