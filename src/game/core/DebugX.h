#pragma once

#include <exception>
#include <string_view>

#include "game/core/CodeMeter.h"

// Where the game's lines go: errors always to the log and the crash reporter; the rest to the log, but for an ordinary player
// who is logged in only into the support log. Lines may carry <b> and <color> tags.
namespace DebugX {

void Log(std::string_view message);
void LogWarning(std::string_view message);
void LogError(std::string_view message);
void LogError(std::string_view message, const std::exception& error);

// Whether an informational line would reach the log: ask before building a long text.
bool LogsToEngine();

// An id that logs somebody in, without all but its last four characters.
std::string Masked(std::string_view id);

}  // namespace DebugX

// Writes the times of measured code as informational lines.
class EngineLogger final : public CMLogger {
 public:
    void WriteLog(const std::string& label, std::int64_t milliseconds) override;
};
