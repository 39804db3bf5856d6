#include "server/Clock.h"

#include <algorithm>

Clock::Clock(double speed, std::int64_t atLeast) : _speed(speed) {
    const std::chrono::duration<double> world = std::chrono::system_clock::now().time_since_epoch();
    _base = std::max(world.count(), static_cast<double>(atLeast));
}

double Clock::Seconds() const { return _base + std::chrono::duration<double>(Steady::now() - _since).count() * _speed; }

std::int64_t Clock::Now() const { return static_cast<std::int64_t>(Seconds()); }

void Clock::SetSpeed(double speed) {
    _base = Seconds();
    _since = Steady::now();
    _speed = speed;
}

void Clock::Skip(std::int64_t seconds) { _base += static_cast<double>(std::max<std::int64_t>(0, seconds)); }
