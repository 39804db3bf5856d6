#include "game/core/DebugX.h"

#include "base/Log.h"
#include "game/core/Global.h"
#include "game/core/SupportManager.h"
#include "game/core/TimeTexts.h"
#include "platform/CrashReporter.h"
#include "records/Player.h"

bool DebugX::LogsToEngine() {
    const Global* global = Global::Existing();
    return !global || !global->FullData || !global->FullData->Player || global->FullData->Player->IsDeveloper;
}

namespace {
void Route(LogLevel level, std::string_view message) {
    if (DebugX::LogsToEngine()) return LogLine(level, message);
    if (auto* support = SupportManager::Existing()) support->Log(LogLevel::Info, message);
}
}  // namespace

void DebugX::Log(std::string_view message) { Route(LogLevel::Info, message); }
void DebugX::LogWarning(std::string_view message) { Route(LogLevel::Warning, message); }

void DebugX::LogError(std::string_view message) {
    LogLine(LogLevel::Error, message);
    CrashReporter::LogException(message);
}

void DebugX::LogError(std::string_view message, const std::exception& error) {
    LogCaught(message, error);
    CrashReporter::LogException(std::string(message) + ": " + error.what());
}

std::string DebugX::Masked(std::string_view id) {
    return id.size() > 4 ? "…" + std::string(id.substr(id.size() - 4)) : std::string(id);
}

void EngineLogger::WriteLog(const std::string& label, std::int64_t milliseconds) {
    DebugX::Log("<b><color=green>(CodeMeter)</color> " + label + ": " + ProjectUtils::ParseTimeGoodV2(milliseconds) + "</b>");
}
