#pragma once

#include <cstdio>
#include <exception>
#include <functional>
#include <string>
#include <string_view>

enum class LogLevel { Info, Warning, Error };

// One line of the program's log. Any thread may log; sinks are called one at a time. The line may carry rich-text tags.
void LogLine(LogLevel level, std::string_view text);

// Logs a caught exception as "what: message" and, when it is a Fault, counts it: a test in which one was counted fails.
void LogCaught(std::string_view what, const std::exception& error);
int LoggedFaults();

// Everything logged goes to the sinks; without one, to standard error. Returns a number to remove it by.
using LogSink = std::function<void(LogLevel, std::string_view)>;
int AddLogSink(LogSink sink);
void RemoveLogSink(int number);
// As it stands on standard error: with its time.
void WriteLogLine(std::FILE* file, LogLevel level, std::string_view text);

// Runs the action; an exception is logged with the name of what was going on and ends there. Returns whether it ran through.
template <class Action>
bool Guarded(std::string_view what, Action&& action) {
    try {
        action();
        return true;
    } catch (const std::exception& error) {
        LogCaught(what, error);
        return false;
    }
}
