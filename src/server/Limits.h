#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/Log.h"

namespace Server {

// What strangers may heap up. All of a player's requests and letters are read whenever he asks for them, so without an end he, or
// whoever would be in his way, could hold everybody up.
constexpr std::int64_t kMostRequests = 50;  // for a player's friendship; the oldest give way to new ones
constexpr std::int64_t kMostLetters = 50;   // in his mailbox; what friends answer to his own requests always fits in
constexpr int kMostGuests = 60;             // new ones of one address at once: a school, a mobile network

// What comes in as an id: of a player, a session, a device. The tables refuse longer ones, too.
bool IsId(std::string_view text, std::size_t shortest = 1);

// Counts by a name what happens within a minute, and forgets it with the minute.
class Minute {
 public:
    int Count(const std::string& name);  // this time included
    int Of(const std::string& name);

 private:
    void Turn();
    std::int64_t _end = 0;  // it begins with the first count
    std::unordered_map<std::string, int> _counts;
};

// Lets what has the same name happen some times at once, and then once a second, to those first who have asked for it longest.
class Pace {
 public:
    // Who was allowed last may ask once more: what he did may have to be done anew.
    bool Allows(const std::string& name, const std::string& who, std::int64_t now);

 private:
    struct Waiting {
        std::string who;
        std::int64_t last;  // when he asked
    };
    struct Queue {
        std::int64_t until = 0;  // a second for each time
        std::vector<Waiting> waiting;
        std::string allowed;  // the last one, until he asks again
    };
    std::unordered_map<std::string, Queue> _queues;
    std::int64_t _tidied = 0;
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
