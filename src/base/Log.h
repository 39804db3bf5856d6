#pragma once

#include <cstdio>
#include <exception>
#include <functional>
#include <string>
#include <string_view>

enum class LogLevel { Info, Warning, Error };

// Writes a line to the log. Can be called on any thread; sinks are called one at a time. The text may contain rich-text tags.
void LogLine(LogLevel level, std::string_view text);

// Logs a caught exception as "what: message". If it is a Fault, it is also counted in LoggedFaults, which makes the running
// test fail.
void LogCaught(std::string_view what, const std::exception& error);
int LoggedFaults();

// Log lines go to all sinks, or to standard error if there are none. Returns a number for RemoveLogSink.
using LogSink = std::function<void(LogLevel, std::string_view)>;
int AddLogSink(LogSink sink);
void RemoveLogSink(int number);
// Writes a line in the format of standard error, which starts with the time.
void WriteLogLine(std::FILE* file, LogLevel level, std::string_view text);

// Runs the action. Logs an exception, with `what` as the name of the action, and doesn't rethrow it. Returns false if there was
// one.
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
