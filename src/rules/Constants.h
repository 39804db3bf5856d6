#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "records/Custom.h"
#include "rules/Farm.h"

// The numbers by which the game is tuned, and the counters and timers that a player carries by name. A missing one reads as 0,
// false or an empty text.
namespace ProjectUtils {

// Null when it is missing. Where the table of constants lacks the key, the advert counters are asked for it.
const RawJson* GetConstObject(const Farm& farm, std::string_view key);
bool HasConst(const Farm& farm, std::string_view key);
std::int32_t GetConstInt(const Farm& farm, std::string_view key);
std::int64_t GetConstLong(const Farm& farm, std::string_view key);
double GetConstDouble(const Farm& farm, std::string_view key);
bool GetConstBool(const Farm& farm, std::string_view key);
std::string GetConstString(const Farm& farm, std::string_view key);

// Limits of adverts by the player's level; a player without adverts has limits of his own.
const RawJson* GetAdvCounter(const Farm& farm, std::string_view id);

const RawJson* GetPlayerCustomObject(const Net::AuthResponse::Player& player, const CustomKey& key);
std::int64_t GetPlayerCustomLong(const Net::AuthResponse::Player& player, const CustomKey& key);
bool GetPlayerCustomBool(const Net::AuthResponse::Player& player, const CustomKey& key);
std::string GetPlayerCustomString(const Net::AuthResponse::Player& player, const CustomKey& key);
void SetPlayerCustomObject(OwnFarm& farm, const CustomKey& key, RawJson value);
void SetPlayerCustomLong(OwnFarm& farm, const CustomKey& key, std::int64_t value);
std::int64_t IncPlayerCustomLong(OwnFarm& farm, const CustomKey& key, std::int64_t by = 1);

// How much the player has received as rewards so far.
std::int64_t GetPlayerDrops(const Net::AuthResponse::Player& player, std::string_view type);
void IncPlayerDrops(Net::AuthResponse::Player& player, std::string_view type, std::int64_t by);
void IncPlayerDrops(Net::AuthResponse::Player& player, const std::vector<Net::AuthResponse::Consum>& rewards);

}  // namespace ProjectUtils

// How a stored value reads; `what` names it in the warning.
namespace Constants {

std::int64_t Long(const RawJson* value, std::string_view what);
double Double(const RawJson* value, std::string_view what);
bool Bool(const RawJson* value, std::string_view what);
std::string Text(const RawJson* value);

}  // namespace Constants
