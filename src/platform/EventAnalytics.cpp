#include "platform/EventAnalytics.h"

#include "platform/EventFile.h"

void EventAnalytics::TagEvent(std::string_view name, const Attributes& attributes) {
    std::string line = "event \"" + std::string(name) + "\"";
    for (const auto& [key, value] : attributes) line += " [" + key + " = " + value + "]";
    WriteEvent("analytics", line);
}
void EventAnalytics::OpenSession() { WriteEvent("analytics", "session open"); }
void EventAnalytics::CloseSession() { WriteEvent("analytics", "session close"); }
void EventAnalytics::SetDimension(int index, std::string_view value) {
    WriteEvent("analytics", "dimension " + std::to_string(index) + " = " + std::string(value));
}
void EventAnalytics::OptOut() { WriteEvent("analytics", "opt out"); }
