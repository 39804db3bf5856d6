#include "game/core/ServerClock.h"

#include "base/Clock.h"

void ServerClock::Set(std::int64_t serverTime) {
    std::lock_guard guard(_lock);
    _serverTime = serverTime;
    _since = ClockSeconds();
    _set = true;
}

void ServerClock::CopyFrom(const ServerClock& other) {
    std::scoped_lock guard(_lock, other._lock);
    _serverTime = other._serverTime;
    _since = other._since;
    _set = true;
}

ServerClock::Reading ServerClock::Read() {
    std::lock_guard guard(_lock);
    if (!_set) return {_last, 0};
    const std::int64_t now = _serverTime + std::int64_t(ClockSeconds() - _since + 1e-6), gap = _last > 0 ? now - _last : 0;
    _last = now;
    return {now, gap};
}

double ServerClock::Exact() const {
    std::lock_guard guard(_lock);
    return _set ? double(_serverTime) + ClockSeconds() - _since : double(_last);
}
