#pragma once

#include <cstdint>

// Seconds since the program started, on a clock that nobody can set and that also counts the time a device sleeps.
// Everything that measures running time reads it, so that the whole game, its embedded server included, can run faster.
double ClockSeconds();
std::int64_t ClockMilliseconds();
void SetClockSpeed(double speed);
double ClockSpeed();

// Seconds since 1970 in UTC: the system's date when the program started, carried on by the clock above.
double UtcSeconds();
