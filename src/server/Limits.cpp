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

void MinuteCounter::Turn() {
    if (const auto now = std::int64_t(ClockSeconds()); now >= _end || _counts.size() > kMostNames) {
        _end = now + 60;
        _counts.clear();
    }
}

int MinuteCounter::Count(const std::string& name) {
    Turn();
    return ++_counts[name];
}

int MinuteCounter::Of(const std::string& name) {
    Turn();
    return ValueOf(_counts, name);
}

bool GuestLimit::Allows(const std::string& address, const std::string& guest, std::int64_t now) {
    constexpr std::int64_t kKeepsPlace = 15;    // seconds without a try after which a waiting guest loses their place
    constexpr std::size_t kMostWaiting = 5000;  // limits the memory if somebody tries with ever new ids
    constexpr std::int64_t kTidyEvery = 60;
    if (now >= _tidied + kTidyEvery) {
        std::erase_if(_queues, [now](const auto& one) { return one.second.fullAgainAt <= now; });
        _tidied = now;
    }
    auto& [fullAgainAt, waiting, allowed] = _queues[address];
    if (guest == allowed) {
        allowed.clear();
        return true;
    }
    fullAgainAt = std::max(fullAgainAt, now);
    const std::int64_t free = kAtOnce - (fullAgainAt - now);  // each guest takes a place for a second
    std::erase_if(waiting, [now](const Waiting& one) { return one.lastTry < now - kKeepsPlace; });
    const auto own = std::ranges::find(waiting, guest, &Waiting::guest);
    if (own - waiting.begin() < free) {
        if (own != waiting.end()) waiting.erase(own);
        ++fullAgainAt;
        allowed = guest;
        return true;
    }
    if (own != waiting.end())
        own->lastTry = now;
    else if (waiting.size() < kMostWaiting)
        waiting.push_back({guest, now});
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
