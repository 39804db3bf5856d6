#include "server/Limits.h"

#include <algorithm>
#include <ctime>

#include "base/Clock.h"
#include "base/Lookup.h"

namespace Server {

namespace {

constexpr std::size_t kLongestId = 64;
constexpr std::size_t kMostNames = 100'000;
constexpr int kLines = 10;

std::int64_t ThisMinute() { return std::time(nullptr) / 60; }

}  // namespace

bool IsId(std::string_view text, std::size_t shortest) {
    const auto fits = [](unsigned char c) {
        return (c >= '0' && c <= '9') || ((c | 32) >= 'a' && (c | 32) <= 'z') || c == '_' || c == '.' || c == '-';
    };
    return text.size() >= shortest && text.size() <= kLongestId && std::all_of(text.begin(), text.end(), fits);
}

void Minute::Turn() {
    if (const auto now = std::int64_t(ClockSeconds()); now >= _end || _counts.size() > kMostNames) {
        _end = now + 60;
        _counts.clear();
    }
}

int Minute::Count(const std::string& name) {
    Turn();
    return ++_counts[name];
}

int Minute::Of(const std::string& name) {
    Turn();
    return ValueOf(_counts, name);
}

bool Pace::Allows(const std::string& name, const std::string& who, std::int64_t now) {
    constexpr std::int64_t kPatience = 15;      // seconds that somebody who has stopped asking keeps their place
    constexpr std::size_t kMostWaiting = 5000;  // limits the memory if somebody asks under ever new names
    if (now >= _tidied + kMostGuests) {         // after that time without events a name has all its times again
        std::erase_if(_queues, [now](const auto& one) { return one.second.until <= now; });
        _tidied = now;
    }
    auto& [until, waiting, allowed] = _queues[name];
    if (who == allowed) {
        allowed.clear();
        return true;
    }
    until = std::max(until, now);
    std::erase_if(waiting, [now](const Waiting& one) { return one.last < now - kPatience; });
    const auto me = std::ranges::find(waiting, who, &Waiting::who);
    if (me - waiting.begin() < now + kMostGuests - until) {
        if (me != waiting.end()) waiting.erase(me);
        ++until;
        allowed = who;
        return true;
    }
    if (me != waiting.end())
        me->last = now;
    else if (waiting.size() < kMostWaiting)
        waiting.push_back({who, now});
    return false;
}

// Replaces control characters such as line breaks, so that nobody can fake log lines by what they send.
void RequestLog::Line(LogLevel level, const std::string& kind, std::string_view text) {
    if (const std::int64_t now = ThisMinute(); now != _minute) {
        _minute = now;
        for (const auto& [old, count] : _kinds)
            if (count > kLines)
                LogLine(LogLevel::Info, old + ": " + std::to_string(count - kLines) + " times more in that minute");
        _kinds.clear();
    }
    if (++_kinds[kind] > kLines) return;
    std::string line(text);
    std::replace_if(line.begin(), line.end(), [](unsigned char letter) { return letter < ' ' || letter == 127; }, ' ');
    LogLine(level, line);
}

}  // namespace Server
