#pragma once

#include <cstdint>
#include <mutex>

#include "base/Clock.h"

// The server's time as it was told at one moment, carried on by the clock that nobody can set. Any thread may read it.
class ServerClock {
 public:
    void Set(std::int64_t serverTime) {
        std::lock_guard guard(_lock);
        _serverTime = serverTime;
        _since = ClockSeconds();
        _set = true;
    }
    // The same course as another clock.
    void Follow(const ServerClock& other) {
        std::scoped_lock guard(_lock, other._lock);
        _serverTime = other._serverTime;
        _since = other._since;
        _set = true;
    }
    struct Reading {
        std::int64_t now;
        std::int64_t gap;  // since the last reading; 0 at the first
    };
    // Whole seconds; the last value read while nothing is set.
    Reading Read() {
        std::lock_guard guard(_lock);
        if (!_set) return {_last, 0};
        const std::int64_t now = _serverTime + std::int64_t(ClockSeconds() - _since + 1e-6), gap = _last > 0 ? now - _last : 0;
        _last = now;
        return {now, gap};
    }
    // With fractions, for what moves by this clock.
    double Exact() const {
        std::lock_guard guard(_lock);
        return _set ? double(_serverTime) + ClockSeconds() - _since : double(_last);
    }
    std::int64_t StartServerTime() const { return _serverTime; }
    double StartTime() const { return _since; }

 private:
    mutable std::mutex _lock;
    std::int64_t _serverTime = 0, _last = 0;
    double _since = 0;
    bool _set = false;
};
