#pragma once

#include <cstdint>
#include <optional>
#include <string>

// Seconds since the program started. The clock isn't affected by changes of the system's time, and it goes on while the device
// sleeps. Use it for all durations, so that SetClockSpeed affects the whole game, including its embedded server.
double ClockSeconds();
std::int64_t ClockMilliseconds();
void SetClockSpeed(double speed);
double ClockSpeed();

// Stops the clock, or lets it run again. A stopped clock moves only by AdvanceClock, so that tests can play faster than real
// time.
void StepClock(bool stepped);
bool IsClockStepped();
void AdvanceClock(double seconds);

// Seconds since 1970 in UTC: the system's time when the program started, plus ClockSeconds.
double UtcSeconds();

// Converts "2027-03-01" or "2027-03-01T23:55" to seconds since 1970. Empty when there is no such day.
std::optional<std::int64_t> SecondOf(const std::string& date);

// Marks work that takes real time, such as a pending request or reading a file on another thread. While any such object exists,
// a frame on a stepped clock also takes real time; otherwise the work would seem to take very long. Can be used on any thread.
class RealWork {
 public:
    RealWork();
    ~RealWork();
    RealWork(const RealWork&) = delete;
    RealWork& operator=(const RealWork&) = delete;
    // Waits until there is no such work, but at most that many seconds.
    static void Wait(double seconds);
};
