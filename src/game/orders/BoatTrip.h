#pragma once

#include <optional>

#include "rules/Trips.h"

class BuildingView;

// Shows a boat on its way, or at home. `before` is the phase that has been shown until now. Without it, the boat appears where it
// is at this moment. Otherwise it leaves from its place, though the trip may have begun earlier: the server was asked first, and
// goods had to be loaded.
void ShowTrip(BuildingView& boat, const Trip& trip, std::optional<Trip::Phase> before);
