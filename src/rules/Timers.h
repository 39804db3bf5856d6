#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "base/MathUtils.h"

// Any record with a start and a duration in server seconds: timers, slots, market slots, trade offers.
template <class T>
concept Timed = requires(const T& t) {
    t.StartTime;
    t.Duration;
};

namespace ProjectUtils {

template <Timed T>
bool IsStarted(const T& timer) {
    return timer.StartTime > 0 && timer.Duration >= 0;
}
// True from the second StartTime + Duration on.
template <Timed T>
bool IsExpired(const T& timer, std::int64_t now) {
    return IsStarted(timer) && now >= timer.StartTime + timer.Duration;
}
template <Timed T>
bool IsInProgress(const T& timer, std::int64_t now) {
    return IsStarted(timer) && !IsExpired(timer, now);
}
template <Timed T>
std::int64_t Elapsed(const T& timer, std::int64_t now) {
    return std::min<std::int64_t>(now - timer.StartTime, timer.Duration);
}
template <Timed T>
std::int64_t Remaining(const T& timer, std::int64_t now) {
    return timer.Duration - Elapsed(timer, now);
}
// Like Remaining, but always between 0 and the duration.
template <Timed T>
std::int64_t GetTimeLeft(const T& timer, std::int64_t now) {
    return std::clamp<std::int64_t>(timer.StartTime + timer.Duration - now, 0, std::max<std::int64_t>(0, timer.Duration));
}
template <Timed T>
float Progress(const T& timer, std::int64_t now) {
    return timer.Duration <= 0 ? 0 : float(Elapsed(timer, now)) / float(timer.Duration);
}

}  // namespace ProjectUtils

namespace Timers {

// The clocks of the game and the server may differ by this many seconds without a request being refused or a reward being lost.
inline constexpr std::int64_t kClockGrace = 5;

// The price in rubies for skipping that many seconds of waiting. Computed in single precision: doubles would change some
// prices.
inline std::int64_t SkipPrice(double factor, std::int64_t seconds) {
    const float minutes = float(std::max<std::int64_t>(0, seconds)) / 60.f;
    return MathUtils::TrueMathRoundToLong(std::max(1.f, std::floor(float(factor) * std::pow(minutes, 0.6f))));
}

}  // namespace Timers
