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
constexpr std::int64_t kMostLetters = 50;   // letters in a mailbox; when it is full, friends can send no more decorations

// Whether a text that was received can be the id of a player, a session or a device.
bool IsId(std::string_view text, std::size_t shortest = 1);

// Counts events by name, and starts again from 0 every minute.
class MinuteCounter {
 public:
    int Count(const std::string& name);  // adds one; returns the new count
    int Of(const std::string& name);

 private:
    void Turn();
    std::int64_t _end = 0;  // end of the current minute, in ClockSeconds
    std::unordered_map<std::string, int> _counts;
};

// Limits how many new guests an address can bring: kAtOnce, and then one a second. The guest who has waited longest comes
// first.
class GuestLimit {
 public:
    static constexpr int kAtOnce = 60;  // many, because the address may be that of a school or a mobile network

    // Whether the server may create a farm for the guest now. The guest who was allowed last is allowed a second time, because
    // the transaction may have to run again.
    bool Allows(const std::string& address, const std::string& guest, std::int64_t now);

 private:
    struct Waiting {
        std::string guest;
        std::int64_t lastTry;
    };
    struct Queue {
        std::int64_t fullAgainAt = 0;  // from then on, kAtOnce guests are allowed at once
        std::vector<Waiting> waiting;
        std::string allowed;  // the guest who was allowed last; empty after the second time
    };
    std::unordered_map<std::string, Queue> _queues;  // by address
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
