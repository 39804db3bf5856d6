#pragma once

#include <cstdint>
#include <string>

#include "game/core/ServerClock.h"

struct Session;

// The server's clocks, in whole seconds; 0 before the first login. Part of Global.
class GameClock {
 public:
    explicit GameClock(Session& session) : _session(session) {}

    // Short forms for the running game.
    static std::int64_t Now();        // of the farm on the screen
    static std::int64_t NowAtHome();  // of the player's own farm
    static double ExactNow();         // with fractions of a second, for animations
    static std::int64_t Today();      // the first second of the day

    std::int64_t Time();
    std::int64_t MyTime();
    double ExactTime() const { return _time.Exact(); }
    std::int64_t TimeDayBegin() { return Time() / 86400 * 86400; }
    std::int64_t TimeNextDayBegin() { return TimeDayBegin() + 86400; }
    std::int64_t LoginTime() const { return _myTime.StartServerTime(); }
    void SetupMyTime(std::int64_t nowServerTime);  // at the login
    void SetupUpdateTime(std::int64_t nowServerTime, bool forFriendFarm);
    std::string LogTime() const;

 private:
    Session& _session;
    ServerClock _time, _myTime;
};
