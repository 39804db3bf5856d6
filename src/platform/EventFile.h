#pragma once

#include <string>
#include <string_view>

// What the stand-ins of the platform's services were told: <data>/platform/<service>.log, a readable line an event. So anybody
// can see from outside what the game reports; of years of play the last months stay. Ids that log somebody in must come masked.
void WriteEvent(std::string_view service, std::string_view line);
std::string EventFileOf(std::string_view service);

// The same for what holds now and not for what happened: <data>/platform/<service>.txt, written anew. It may be lost in a crash.
void WriteState(std::string_view service, std::string_view text);
