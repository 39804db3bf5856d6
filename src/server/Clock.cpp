#include "server/Clock.h"

#include <algorithm>

#include "base/Clock.h"

namespace Server {

Clock::Clock(double speed, std::int64_t atLeast)
    : _speed(speed), _base(std::max(UtcSeconds(), static_cast<double>(atLeast))), _since(ClockSeconds()) {}

double Clock::Seconds() const { return _base + (ClockSeconds() - _since) * _speed; }

std::int64_t Clock::Now() const { return static_cast<std::int64_t>(Seconds()); }

double Clock::Speed() const { return _speed * ClockSpeed(); }

void Clock::SetSpeed(double speed) {
    _base = Seconds();
    _since = ClockSeconds();
    _speed = speed;
}

void Clock::Skip(std::int64_t seconds) { _base += static_cast<double>(std::max<std::int64_t>(0, seconds)); }

}  // namespace Server
