#pragma once

#include <cstdint>

namespace Server {

// The server's time, in whole seconds since 1970 (UTC). It is based on base/Clock.h, may run faster than that, and never goes
// back.
class Clock {
 public:
    // Starts at the current time, or at `atLeast` if that is later: the time that the clock had reached before.
    Clock(double speed, std::int64_t atLeast);

    std::int64_t Now() const;
    double Speed() const;  // how many seconds this clock advances in a real second
    void SetSpeed(double speed);
    void Skip(std::int64_t seconds);

 private:
    double Seconds() const;

    double _speed;
    double _base;
    double _since;
};

}  // namespace Server
