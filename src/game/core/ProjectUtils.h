#pragma once

#include <cstdint>
#include <source_location>
#include <string>
#include <string_view>

#include "game/core/Callback.h"
#include "game/core/Global.h"
#include "game/core/TimeTexts.h"
#include "rules/Constants.h"
#include "rules/Rewards.h"
#include "rules/Timers.h"

// The rules' look-ups for the running game: without a farm they mean the one on the screen, without a time the server's clock.
namespace ProjectUtils {

// ---- named constants of the configuration; 0, false or "" when missing
bool HasConst(std::string_view key);
std::int32_t GetConstInt(std::string_view key);
std::int64_t GetConstLong(std::string_view key);
double GetConstDouble(std::string_view key);
float GetConstFloat(std::string_view key);
bool GetConstBool(std::string_view key);
std::string GetConstString(std::string_view key);

// ---- counters and timers by name, of the player on the screen; every write raises E_ChangeCustoms
bool HasPlayerCustom(std::string_view key);
std::int64_t GetPlayerCustomLong(std::string_view key);
std::int32_t GetPlayerCustomInt(std::string_view key);
bool GetPlayerCustomBool(std::string_view key);
std::string GetPlayerCustomString(std::string_view key);
void SetPlayerCustomLong(std::string_view key, std::int64_t value);
void SetPlayerCustomBool(std::string_view key, bool value);
void SetPlayerCustomString(std::string_view key, std::string_view value);
std::int64_t IncPlayerCustomLong(std::string_view key, std::int64_t by = 1);

// ---- guards of actions
// Whether the action is refused; then its failure callback has been called.
//
//     if (CallbackCheck(Global::Instance()->IsFriendFarm, "90003", failed)) return;
bool CallbackCheck(bool refused, std::string_view check, const Failure& failed,
                   const std::source_location& caller = std::source_location::current());

// ---- timers by the server's clock
template <Timed T>
bool IsExpired(const T& timer) {
    return IsExpired(timer, Global::Instance()->Time());
}
template <Timed T>
bool IsInProgress(const T& timer) {
    return IsInProgress(timer, Global::Instance()->Time());
}
template <Timed T>
std::int64_t Elapsed(const T& timer) {
    return Elapsed(timer, Global::Instance()->Time());
}
template <Timed T>
std::int64_t Remaining(const T& timer) {
    return Remaining(timer, Global::Instance()->Time());
}
template <Timed T>
std::int64_t GetTimeLeft(const T& timer) {
    return GetTimeLeft(timer, Global::Instance()->Time());
}
template <Timed T>
float Progress(const T& timer) {
    return Progress(timer, Global::Instance()->Time());
}
template <Timed T>
float ProgressInvert(const T& timer) {
    return 1 - Progress(timer);
}

// ---- the player
std::int64_t NextId();                    // of a new building or slot; the server counts alike
void SetServiceIndexId(std::int64_t id);  // from a reply; 0 changes nothing
bool PlayerLevelEnought(std::int64_t level);
bool IsBuildingForDisplayAvailability(std::string_view id);  // a new level tells of it
bool IsProductForDisplayAvailability(std::string_view id);   // some kind of building makes it
std::string GenerateSID(int length);                         // digits that nobody can guess

// ---- numbers
double GetCoinsMultiplierPerLevel();
std::int64_t GetCoinsWithCoinsMultiplierPerLevel(std::int64_t amount, double luckyCoinFactor = 1);
struct ThingsForSale {
    std::int64_t Sold, Bought;
};
ThingsForSale SecondsToThingsForSale(std::int64_t totalSeconds, std::int64_t remainingSeconds);
std::int64_t GetSessionGroup(std::int64_t sessions);  // buckets for statistics
std::int64_t GetLevelGroup(std::int64_t level);

// Only web pages and letters; never through a shell.
void OpenURL(const std::string& address);

}  // namespace ProjectUtils
