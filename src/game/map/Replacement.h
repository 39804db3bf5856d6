#pragma once

#include <functional>
#include <string>

#include "game/core/Inventory.h"
#include "rules/TaskType.h"

class Building;

// What follows on the map when the server has agreed that something goes: a stone is cleared, a site is finished, a ruin
// repaired.
struct Removal {
    ProjectUtils::Consums Price;                  // as it was paid
    ProjectUtils::Consums Rewards;                // as the server drew them; they fly
    std::string Replacer;                         // the kind that takes its place; "": nothing
    std::function<void(Building&)> Created = {};  // with that, while the old one still stands
    bool CanDropLuckyCoin = false;
    TaskType Task = TaskType::BUILDS_REMOVE;  // what the player has done by it
    bool Stays = false;                       // to be seen until the rewards have left it
};
// Plays its sound, tells everybody, lets the rewards fly and takes the building off the map. Each step is guarded by itself:
// whatever fails, the building is gone afterwards, as it is on the server.
void CompleteRemoval(Building& building, const Removal& removal);
