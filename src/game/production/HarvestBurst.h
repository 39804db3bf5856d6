#pragma once

#include <string_view>

class BuildingView;

// Shows bits of the crop that fly up as it is cut.
void HarvestBurst(const BuildingView& view, std::string_view product);
