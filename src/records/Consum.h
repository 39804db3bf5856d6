#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

template <class T>
using Dictionary = std::map<std::string, T, std::less<>>;

// A list of records that stay valid after their removal from the list, because windows and buildings may still use them.
template <class T>
using SharedList = std::vector<std::shared_ptr<T>>;

namespace Net::AuthResponse {

// An amount of one resource: the unit of every price, reward and stock change.
struct Consum {
    std::string Type;
    std::int64_t Amount = 0;

    friend void Describe(auto& f, Consum& r) { f("type", r.Type)("amount", r.Amount); }
};

// A start and a duration by the server's clock.
struct Timer {
    std::int64_t StartTime = 0;  // 0 or less: not started
    std::int64_t Duration = 0;   // in seconds; below 0: not started

    friend void Describe(auto& f, Timer& r) { f("startTime", r.StartTime)("duration", r.Duration); }
};

// One level of an achievement.
struct Level {
    std::int64_t Need = 0;  // the count that completes it
    std::vector<Consum> Rewards;

    friend void Describe(auto& f, Level& r) { f("need", r.Need)("rewards", r.Rewards); }
};

}  // namespace Net::AuthResponse

// Used everywhere, so they are available without a namespace.
using Net::AuthResponse::Consum;
using Consums = std::vector<Consum>;
