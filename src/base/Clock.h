#pragma once

#include <cstdint>
#include <optional>
#include <string>

// Seconds since the program started, on a clock that nobody can set and that also counts the time a device sleeps.
// Everything that measures running time reads it, so that the whole game, its embedded server included, can run faster.
double ClockSeconds();
std::int64_t ClockMilliseconds();
void SetClockSpeed(double speed);
double ClockSpeed();

// From now on the clock stands still and moves only by AdvanceClock: for tests that play faster than time goes by.
void StepClock(bool stepped);
bool IsClockStepped();
void AdvanceClock(double seconds);

// Seconds since 1970 in UTC: the system's date when the program started, carried on by the clock above.
double UtcSeconds();

// "2027-03-01", or a time of that day, "2027-03-01T23:55", in seconds since 1970; none when there is no such day.
std::optional<std::int64_t> SecondOf(const std::string& date);

// Work that takes real time: a request under way, a worker that reads a file. While any exists, frames on a stepped clock
// take as long as on a running one, so that nothing seems to take ages. Any thread.
class RealWork {
 public:
    RealWork();
    ~RealWork();
    RealWork(const RealWork&) = delete;
    RealWork& operator=(const RealWork&) = delete;
    // Returns when none is left, or after that time.
    static void Wait(double seconds);
};
