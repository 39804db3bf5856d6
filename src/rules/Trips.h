#pragma once

#include <algorithm>

#include "rules/Timers.h"

// The way of a boat, a car or a performer that leaves, is away and comes back. It is computed from the time alone, so no state
// is needed to show it.
struct Trip {
    enum Phase { Home, Leaving, Away, Returning } phase = Home;
    float done = 0;  // progress of leaving or returning, from 0 to 1
};

// `leaving` and `returning` are the seconds that the ways out and back take, within the time of the timer `away`. If that is
// too short for both, the way back is shortened.
template <Timed T>
Trip TripAt(const T& away, double leaving, double returning, double now) {
    const double gone = now - double(away.StartTime), all = double(away.Duration);
    if (!ProjectUtils::IsStarted(away) || gone >= all) return {};
    if (gone < leaving) return {Trip::Leaving, float(std::max(0., gone) / leaving)};
    const double back = std::max(leaving, all - returning);
    return gone < back ? Trip{Trip::Away} : Trip{Trip::Returning, float((gone - back) / (all - back))};
}
