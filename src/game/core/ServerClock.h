#pragma once

#include <cstdint>
#include <mutex>

// The server's time as it was told at one moment, carried on by the clock that nobody can set. Any thread may read it.
class ServerClock {
 public:
    void Set(std::int64_t serverTime);
    void Follow(const ServerClock& other);  // the same course as another clock
    struct Reading {
        std::int64_t now;
        std::int64_t gap;  // since the last reading; 0 at the first
    };
    Reading Read();        // whole seconds; the last value read while nothing is set
    double Exact() const;  // with fractions, for what moves by this clock
    std::int64_t StartServerTime() const { return _serverTime; }
    double StartTime() const { return _since; }

 private:
    mutable std::mutex _lock;
    std::int64_t _serverTime = 0, _last = 0;
    double _since = 0;
    bool _set = false;
};
