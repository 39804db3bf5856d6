#pragma once

#include <string_view>

class BuildingView;
struct MapKind;

// The tag of a figure that is left out when the view changes the skin, animation or colour of its figures.
inline constexpr std::string_view kExcludedFigure = "excluded";

// Makes the parts and add-ons that the kind's template lists.
void MakeParts(const MapKind& kind, BuildingView& view);
