#pragma once

#include <exception>
#include <string_view>

#include "game/core/CodeMeter.h"

// Writes lines to the log. Errors always go to the log and to the crash reporter. While an ordinary player is logged in, all
// other lines go only to the support log. Lines may carry <b> and <color> tags.
namespace DebugX {

void Log(std::string_view message);
void LogWarning(std::string_view message);
void LogError(std::string_view message);
void LogError(std::string_view message, const std::exception& error);

// Whether an informational line would reach the log: ask before building a long text.
bool LogsToEngine();

// The last four characters of an id. For ids with which anybody could log in.
std::string Masked(std::string_view id);

}  // namespace DebugX

// Logs the times that CodeMeter measures.
class EngineLogger final : public CMLogger {
 public:
    void WriteLog(const std::string& label, std::int64_t milliseconds) override;
};
