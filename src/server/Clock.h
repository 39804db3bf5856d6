#pragma once

#include <cstdint>

namespace Server {

// The server's time in whole seconds since 1970, carried on by the clock that a game around it shares. It may run faster than
// that one, and never goes back.
class Clock {
 public:
    // `atLeast` is what it has come to already.
    Clock(double speed, std::int64_t atLeast);

    std::int64_t Now() const;
    double Speed() const;  // of its seconds in one of ours
    void SetSpeed(double speed);
    void Skip(std::int64_t seconds);

 private:
    double Seconds() const;

    double _speed;
    double _base;
    double _since;
};

}  // namespace Server
