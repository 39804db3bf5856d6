#pragma once

#include <string>
#include <string_view>

#include "records/Consum.h"

class Building;

// The next thing that a beginner has to do to get missing goods. `At` is null if there is nothing to do now: the player has all
// of them, they are being made, or no building can make them yet. If an order would use up the last seeds of a crop, that crop is
// sown first.
struct SupplyStep {
    Building* At = nullptr;
    std::string Press;  // path of a widget in the building's panels: "PanelActions/wheat"; "": a tap on the building is enough
};
bool IsWithinReach(const std::string& product);  // it is being made, or a building that makes it has a free slot
SupplyStep NextSupply(const Consums& wanted);
bool TakesLastSeeds(const Consums& price);  // paying it would leave the player without seeds for a crop
