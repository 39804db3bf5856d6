#include "platform/CrashReporter.h"

#include "platform/EventFile.h"

void CrashReporter::LogException(std::string_view message) { WriteEvent("crashes", "exception " + std::string(message)); }
void CrashReporter::SetUserId(std::string_view uid) { WriteEvent("crashes", "user " + std::string(uid)); }
