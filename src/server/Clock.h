#pragma once

#include <chrono>
#include <cstdint>

// The server's time in whole seconds since 1970. It may run faster than the world's, and never goes back.
class Clock {
 public:
    // `atLeast` is the time at which the server stopped last.
    Clock(double speed, std::int64_t atLeast);

    std::int64_t Now() const;
    void SetSpeed(double speed);
    void Skip(std::int64_t seconds);

 private:
    using Steady = std::chrono::steady_clock;
    double Seconds() const;

    double _speed;
    double _base;
    Steady::time_point _since = Steady::now();
};
