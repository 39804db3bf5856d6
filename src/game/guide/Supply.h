#pragma once

#include <string>
#include <string_view>

#include "records/Consum.h"

class Building;

// How a beginner gets the goods of a wish: the next thing to do on the way, and where. What would be his last seeds is sown
// first. Nothing when he has them all, or when they only take their time.
struct SupplyStep {
    Building* At = nullptr;
    std::string Press;  // of the building's panels: "PanelActions/wheat"
};
bool IsWithinReach(const std::string& product);  // it is being made, or there is room for it where that is done
SupplyStep NextSupply(const Consums& wanted);
bool TakesLastSeeds(const Consums& price);  // empty fields would be left behind
