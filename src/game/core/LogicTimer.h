#pragma once

#include <algorithm>
#include <cstdint>

#include "game/core/Global.h"
#include "rules/Timers.h"

namespace Utils {

// A countdown by the server's clock. Nothing has to tick it.
class LogicTimer {
 public:
    explicit LogicTimer(std::int64_t duration, bool useMyTime = false) : Duration(duration), _useMyTime(useMyTime) {}

    void Start() { StartTime = Clock(); }
    void Restart(std::int64_t duration = -1) {  // below 0: as long as before
        if (duration >= 0) Duration = duration;
        Start();
    }
    void Stop() { StartTime = 0; }

    bool IsStarted() const { return ProjectUtils::IsStarted(*this); }
    bool IsExpired() const { return ProjectUtils::IsExpired(*this, Clock()); }
    bool IsInProgress() const { return ProjectUtils::IsInProgress(*this, Clock()); }
    std::int64_t Elapsed() const { return ProjectUtils::Elapsed(*this, Clock()); }
    std::int64_t Remaining() const {
        return StartTime < 0 || Duration <= 0 ? 0 : std::max<std::int64_t>(0, Duration - Elapsed());
    }
    std::int64_t GetTimeLeft() const { return ProjectUtils::GetTimeLeft(*this, Clock()); }
    float Progress() const { return ProjectUtils::Progress(*this, Clock()); }
    float ProgressInvert() const { return 1 - Progress(); }

    std::int64_t StartTime = -1, Duration;

 private:
    std::int64_t Clock() const { return _useMyTime ? Global::Instance()->MyTime() : Global::Instance()->Time(); }
    bool _useMyTime;
};

}  // namespace Utils
