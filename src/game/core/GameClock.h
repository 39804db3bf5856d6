#pragma once

#include <cstdint>
#include <string>

#include "game/core/ServerClock.h"

struct Session;

// The server's clocks, in whole seconds; 0 before the first login. Part of Global.
class GameClock {
 public:
    explicit GameClock(Session& session) : _session(session) {}

    std::int64_t Time();                                // of the farm on the screen
    std::int64_t MyTime();                              // of the own farm
    double ExactTime() const { return _time.Exact(); }  // with fractions, for what moves
    std::int64_t TimeDayBegin() { return Time() / 86400 * 86400; }
    std::int64_t TimeNextDayBegin() { return TimeDayBegin() + 86400; }
    void SetupMyTime(std::int64_t nowServerTime);
    void SetupUpdateTime(std::int64_t nowServerTime, bool forFriendFarm);
    std::string LogTime() const;

 private:
    Session& _session;
    ServerClock _time, _myTime;
};
