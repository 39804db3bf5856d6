#include "base/Log.h"

#include <atomic>
#include <ctime>
#include <mutex>
#include <vector>

#include "base/Fault.h"

namespace {
struct Sinks {
    std::recursive_mutex lock;
    std::vector<std::pair<int, LogSink>> all;
    int next = 1;
};
Sinks& TheSinks() {
    static Sinks* sinks = new Sinks;  // never destroyed, because destructors of static objects may log
    return *sinks;
}
std::atomic<int> faults = 0;
}  // namespace

void WriteLogLine(std::FILE* file, LogLevel level, std::string_view text) {
    constexpr const char* kNames[] = {"", "warning: ", "error: "};
    char time[20] = "";
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    std::strftime(time, sizeof time, "%F %T", localtime_r(&now, &local));
    std::fprintf(file, "%s %s%.*s\n", time, kNames[int(level)], int(text.size()), text.data());
    std::fflush(file);
}

void LogLine(LogLevel level, std::string_view text) {
    auto& sinks = TheSinks();
    std::lock_guard guard(sinks.lock);
    if (sinks.all.empty()) WriteLogLine(stderr, level, text);
    for (std::size_t i = 0; i < sinks.all.size(); ++i) sinks.all[i].second(level, text);
}

void LogCaught(std::string_view what, const std::exception& error) {
    if (dynamic_cast<const Fault*>(&error)) ++faults;
    LogLine(LogLevel::Error, std::string(what) + ": " + error.what());
}

int LoggedFaults() { return faults; }

int AddLogSink(LogSink sink) {
    auto& sinks = TheSinks();
    std::lock_guard guard(sinks.lock);
    sinks.all.emplace_back(sinks.next, std::move(sink));
    return sinks.next++;
}

void RemoveLogSink(int number) {
    auto& sinks = TheSinks();
    std::lock_guard guard(sinks.lock);
    std::erase_if(sinks.all, [number](auto& sink) { return sink.first == number; });
}
