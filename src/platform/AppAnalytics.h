#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

// The service that counts the revenue. Its stand-in writes platform/revenue.log.
class AppAnalytics {
 public:
    using Parameters = std::vector<std::pair<std::string, std::variant<std::string, double>>>;
    static void LogEvent(std::string_view name, const Parameters& parameters);
};
