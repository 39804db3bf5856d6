#pragma once

#include <cstdint>
#include <source_location>
#include <string>
#include <string_view>

#include "game/core/Callback.h"
#include "game/core/GameClock.h"
#include "game/core/Session.h"
#include "game/core/TimeTexts.h"
#include "rules/Constants.h"
#include "rules/Rewards.h"
#include "rules/Timers.h"

// The look-ups of the rules without the parameters for farm and time: they use the farm on the screen and the server's clock.
namespace ProjectUtils {

// ---- named constants of the configuration; 0, false or "" when missing
bool HasConst(std::string_view key);
std::int32_t GetConstInt(std::string_view key);
std::int64_t GetConstLong(std::string_view key);
double GetConstDouble(std::string_view key);
float GetConstFloat(std::string_view key);
bool GetConstBool(std::string_view key);
std::string GetConstString(std::string_view key);

// ---- counters and timers by name: read from the farm on the screen, written to the player's own; a write raises
// E_ChangeCustoms
std::int64_t GetPlayerCustomLong(const CustomKey& key);
bool GetPlayerCustomBool(const CustomKey& key);
void SetPlayerCustomLong(const CustomKey& key, std::int64_t value);
std::int64_t IncPlayerCustomLong(const CustomKey& key, std::int64_t by = 1);

// ---- guards of actions
// Returns `refused`. When it is true, the failure callback has been called. `why` is a code of records/Errors.h or a word, for
// the log.
//
//     if (CallbackCheck(Session::OnFriendFarm(), ErrorConsts::ON_FRIEND_FARM, failed)) return;
struct Why {
    std::int32_t Code = 0;
    std::string_view Word = {};
    Why(std::int32_t code) : Code(code) {}
    Why(const char* word) : Word(word) {}
};
bool CallbackCheck(bool refused, Why why, const Failure& failed,
                   const std::source_location& caller = std::source_location::current());

// ---- timers by the server's clock
template <Timed T>
bool IsExpired(const T& timer) {
    return IsExpired(timer, GameClock::Now());
}
template <Timed T>
bool IsInProgress(const T& timer) {
    return IsInProgress(timer, GameClock::Now());
}
template <Timed T>
std::int64_t Remaining(const T& timer) {
    return Remaining(timer, GameClock::Now());
}
template <Timed T>
std::int64_t GetTimeLeft(const T& timer) {
    return GetTimeLeft(timer, GameClock::Now());
}
template <Timed T>
float Progress(const T& timer) {
    return Progress(timer, GameClock::Now());
}
template <Timed T>
float ProgressInvert(const T& timer) {
    return 1 - Progress(timer);
}

// ---- the player
bool IsBuildingForDisplayAvailability(std::string_view id);  // whether the window for a new level may show it
bool IsProductForDisplayAvailability(std::string_view id);   // whether some kind of building makes it

// ---- numbers
std::int64_t GetCoinsWithCoinsMultiplierPerLevel(std::int64_t amount, double luckyCoinFactor = 1);
// Some offers show how many things are left instead of how much time. These numbers are calculated from the offer's timer.
struct ThingsForSale {
    std::int64_t Left, Bought;
};
ThingsForSale SecondsToThingsForSale(std::int64_t totalSeconds, std::int64_t remainingSeconds);
std::int64_t GetSessionGroup(std::int64_t sessions);  // buckets for statistics

// Opens only web and e-mail addresses, and never through a shell.
void OpenURL(const std::string& address);

}  // namespace ProjectUtils
