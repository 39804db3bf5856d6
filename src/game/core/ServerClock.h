#pragma once

#include <cstdint>
#include <mutex>

// The server's time, set from a reply and advanced by ClockSeconds(), which nobody can set. Any thread may read it.
class ServerClock {
 public:
    void Set(std::int64_t serverTime);
    void CopyFrom(const ServerClock& other);  // takes over the other clock's time
    struct Reading {
        std::int64_t now;
        std::int64_t gap;  // seconds since the last reading; 0 at the first
    };
    Reading Read();        // in whole seconds; 0 before Set or CopyFrom
    double Exact() const;  // with fractions of a second, for animations
    std::int64_t StartServerTime() const { return _serverTime; }
    double StartTime() const { return _since; }

 private:
    mutable std::mutex _lock;
    std::int64_t _serverTime = 0, _last = 0;
    double _since = 0;
    bool _set = false;
};
