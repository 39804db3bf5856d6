#pragma once

#include <string_view>

// The service that collects what went wrong on players' devices. Its stand-in writes platform/crashes.log.
class CrashReporter {
 public:
    static void LogException(std::string_view message);
    static void SetUserId(std::string_view uid);  // the public one
};
