#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

// The service that counts what players do. Its stand-in writes platform/analytics.log.
class EventAnalytics {
 public:
    using Attributes = std::vector<std::pair<std::string, std::string>>;  // in the order in which they were added

    static void TagEvent(std::string_view name, const Attributes& attributes);
    static void OpenSession();
    static void CloseSession();
    static void SetDimension(int index, std::string_view value);
    static void OptOut();
    static std::string Version() { return "1.0"; }
};
