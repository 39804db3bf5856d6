#include "platform/AppAnalytics.h"

#include "base/Format.h"
#include "platform/EventFile.h"

void AppAnalytics::LogEvent(std::string_view name, const Parameters& parameters) {
    std::string line = "event \"" + std::string(name) + "\"";
    for (const auto& [key, value] : parameters)
        line += " [" + key + " = " + std::visit([](const auto& one) { return Format("{0}", one); }, value) + "]";
    WriteEvent("revenue", line);
}
