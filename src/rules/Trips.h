#pragma once

#include <algorithm>

#include "rules/Timers.h"

// A boat, a car or a performer that leaves, is away and comes back. Where it is follows from the clock alone, so it is right
// whenever somebody looks.
struct Trip {
    enum Phase { Home, Leaving, Away, Returning } phase = Home;
    float done = 0;  // of leaving or returning: 0 to 1
};

// `leaving` and `returning` are the seconds that these take at the beginning and the end of the timer. When it is too short for
// both, the way back is cut, not the way out.
template <Timed T>
Trip TripAt(const T& away, double leaving, double returning, double now) {
    const double gone = now - double(away.StartTime), all = double(away.Duration);
    if (!ProjectUtils::IsStarted(away) || gone >= all) return {};
    if (gone < leaving) return {Trip::Leaving, float(std::max(0., gone) / leaving)};
    const double back = std::max(leaving, all - returning);
    return gone < back ? Trip{Trip::Away} : Trip{Trip::Returning, float((gone - back) / (all - back))};
}
