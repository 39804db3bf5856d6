#pragma once

#include <string_view>

// The service that collects errors from players' devices. The stand-in writes platform/crashes.log.
class CrashReporter {
 public:
    static void LogException(std::string_view message);
    static void SetUserId(std::string_view uid);  // the public id, not the one for logging in
};
