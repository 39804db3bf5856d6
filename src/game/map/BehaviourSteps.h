#pragma once

#include <vector>

#include "base/Owner.h"
#include "game/map/BehaviourTable.h"

// Calls Update, OneSecondUpdate, OnEnable and OnDisable of the behaviours that override them.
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
    std::vector<Watched> _watched;  // those that override OnEnable or OnDisable
    float _due = 0;                 // how many calls of OneSecondUpdate are due
    std::size_t _next = 0;          // index in _ticks of the next one; the calls are spread evenly over each second
};
