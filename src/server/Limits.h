#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/Log.h"

namespace Server {

// Limits on what others can pile up for a player. All requests and letters of a player are read at once, so without limits
// they could slow down the server for everybody.
constexpr std::int64_t kMostRequests = 50;  // friend requests to one player; new ones replace the oldest
constexpr std::int64_t kMostLetters = 50;   // letters in a mailbox; friends' answers to the player's own requests don't count
constexpr int kMostGuests = 60;             // new guests from one address at once: it may be a school or a mobile network

// Whether a text that was received can be the id of a player, a session or a device. The tables refuse longer ones, too.
bool IsId(std::string_view text, std::size_t shortest = 1);

// Counts events by name, and starts again from 0 every minute.
class Minute {
 public:
    int Count(const std::string& name);  // adds one; returns the new count
    int Of(const std::string& name);

 private:
    void Turn();
    std::int64_t _end = 0;  // end of the current minute, in ClockSeconds
    std::unordered_map<std::string, int> _counts;
};

// Limits how often something may happen under the same name: kMostGuests times at once, then once a second. Whoever has
// waited longest comes first.
class Pace {
 public:
    // Whether `who` may go ahead now. Whoever was allowed last may ask once more, because their transaction may have to run
    // again.
    bool Allows(const std::string& name, const std::string& who, std::int64_t now);

 private:
    struct Waiting {
        std::string who;
        std::int64_t last;  // when they asked last
    };
    struct Queue {
        std::int64_t until = 0;  // when all kMostGuests times are free again
        std::vector<Waiting> waiting;
        std::string allowed;  // who was allowed last; empty once they have asked again
    };
    std::unordered_map<std::string, Queue> _queues;
    std::int64_t _tidied = 0;
};

// Writes log lines that players' requests cause. Of each kind it writes the first few in a minute, and afterwards how many
// more there were.
class RequestLog {
 public:
    void Line(LogLevel level, const std::string& kind, std::string_view text);

 private:
    std::int64_t _minute = 0;
    std::map<std::string, int> _kinds;
};

}  // namespace Server
