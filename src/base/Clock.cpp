#include "base/Clock.h"

#include <time.h>

#include <chrono>
#include <condition_variable>
#include <mutex>

namespace {
double Steady() {
    timespec now;
    clock_gettime(CLOCK_BOOTTIME, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

struct ClockState {
    std::mutex lock;
    double steadyBase = Steady(), secondsBase = 0, speed = 1;
    bool stepped = false;
    double utcBase = double(time(nullptr));

    double Seconds() { return stepped ? secondsBase : secondsBase + (Steady() - steadyBase) * speed; }
};
ClockState& TheState() {
    static ClockState* clock = new ClockState;
    return *clock;
}
}  // namespace

std::optional<std::int64_t> SecondOf(const std::string& date) {
    for (const char* form : {"%Y-%m-%d", "%Y-%m-%dT%H:%M"}) {
        tm parts{};
        const char* rest = strptime(date.c_str(), form, &parts);
        if (!rest || *rest) continue;
        const int day = parts.tm_mday;
        const time_t time = timegm(&parts);
        if (parts.tm_mday == day) return time;  // otherwise the month has no such day
    }
    return std::nullopt;
}

double ClockSeconds() {
    auto& clock = TheState();
    std::lock_guard guard(clock.lock);
    return clock.Seconds();
}

std::int64_t ClockMilliseconds() { return std::int64_t(ClockSeconds() * 1000); }

void SetClockSpeed(double speed) {
    auto& clock = TheState();
    std::lock_guard guard(clock.lock);
    clock.secondsBase = clock.Seconds();
    clock.steadyBase = Steady();
    clock.speed = speed;
}

double ClockSpeed() {
    auto& clock = TheState();
    std::lock_guard guard(clock.lock);
    return clock.speed;
}

void StepClock(bool stepped) {
    auto& clock = TheState();
    std::lock_guard guard(clock.lock);
    clock.secondsBase = clock.Seconds();
    clock.steadyBase = Steady();
    clock.stepped = stepped;
}

bool IsClockStepped() {
    auto& clock = TheState();
    std::lock_guard guard(clock.lock);
    return clock.stepped;
}

void AdvanceClock(double seconds) {
    auto& clock = TheState();
    std::lock_guard guard(clock.lock);
    clock.secondsBase += seconds;
}

double UtcSeconds() {
    auto& clock = TheState();
    std::lock_guard guard(clock.lock);
    return clock.utcBase + clock.Seconds();
}

namespace {
struct WorkCount {
    std::mutex lock;
    std::condition_variable none;
    int count = 0;
};
WorkCount& TheWork() {
    static WorkCount* work = new WorkCount;
    return *work;
}
}  // namespace

RealWork::RealWork() {
    auto& work = TheWork();
    std::lock_guard guard(work.lock);
    ++work.count;
}

RealWork::~RealWork() {
    auto& work = TheWork();
    std::lock_guard guard(work.lock);
    if (--work.count == 0) work.none.notify_all();
}

void RealWork::Wait(double seconds) {
    auto& work = TheWork();
    std::unique_lock guard(work.lock);
    work.none.wait_for(guard, std::chrono::duration<double>(seconds), [&] { return work.count == 0; });
}
