#include "game/core/GameClock.h"

#include "base/Format.h"
#include "game/core/DebugX.h"
#include "game/core/Global.h"
#include "game/core/TimeTexts.h"
#include "records/Player.h"

namespace {
std::int64_t Checked(const ServerClock::Reading& reading, const char* name) {
    if (reading.gap >= 30)
        DebugX::LogWarning(Format("<b>{0} delayed warning! Inactive interval is {1} (Now time: {2})</b>", name,
                                  ProjectUtils::ParseTimeGoodV2(reading.gap * 1000), reading.now));
    return reading.now;
}
}  // namespace

std::int64_t GameClock::Now() { return Global::Instance()->Time(); }
std::int64_t GameClock::NowAtHome() { return Global::Instance()->MyTime(); }
double GameClock::ExactNow() { return Global::Instance()->ExactTime(); }
std::int64_t GameClock::Today() { return Global::Instance()->TimeDayBegin(); }

std::int64_t GameClock::Time() {
    const std::int64_t now = Checked(_time.Read(), "Time");
    if (_session.FullData) _session.FullData->Time = now;
    return now;
}

std::int64_t GameClock::MyTime() { return _session.MyProfileTime = Checked(_myTime.Read(), "MyTime"); }

void GameClock::SetupMyTime(std::int64_t nowServerTime) {
    _myTime.Set(nowServerTime);
    _time.CopyFrom(_myTime);
}

void GameClock::SetupUpdateTime(std::int64_t nowServerTime, bool forFriendFarm) {
    if (forFriendFarm)
        _time.Set(nowServerTime);
    else
        _time.CopyFrom(_myTime);
}

std::string GameClock::LogTime() const {
    return Format("_startServerTime: <color=green>{0}</color>  _startTime: <color=green>{1}</color>", _time.StartServerTime(),
                  _time.StartTime());
}
