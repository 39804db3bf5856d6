#pragma once

#include <string>
#include <string_view>

// Writes what the game has reported to a service of the platform: <data>/platform/<service>.log has a readable line for each
// event. When the file gets too long, its older half is dropped. The caller has to mask ids that could be used to
// log in.
void WriteEvent(std::string_view service, std::string_view line);
std::string EventFileOf(std::string_view service);

// The same for a state instead of events: replaces the content of <data>/platform/<service>.txt. A crash may lose it.
void WriteState(std::string_view service, std::string_view text);
