#pragma once

#include <string_view>

class BuildingView;

// Some of the crop leaps up as it is cut.
void HarvestBurst(const BuildingView& view, std::string_view product);
