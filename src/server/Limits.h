#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>

#include "base/Log.h"

namespace Server {

// What comes in as an id: of a player, a session, a device. The tables refuse longer ones, too.
bool IsId(std::string_view text, std::size_t shortest = 1);

// Counts by a name what happens within a minute, and forgets it with the minute.
class Minute {
 public:
    int Count(const std::string& name);  // this time included
    int Of(const std::string& name);

 private:
    void Turn();
    std::int64_t _minute = 0;
    std::unordered_map<std::string, int> _counts;
};

// Logs for everybody's requests: of the same kind a few lines a minute, then only how many there were.
class RequestLog {
 public:
    void Line(LogLevel level, const std::string& kind, std::string_view text);

 private:
    std::int64_t _minute = 0;
    std::map<std::string, int> _kinds;
};

}  // namespace Server
