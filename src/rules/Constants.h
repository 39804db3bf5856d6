#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "records/Custom.h"
#include "rules/Farm.h"

// The configuration's constants, and the named counters and timers in a player's record (Player::Custom). A missing value reads
// as 0, false or "".
namespace ProjectUtils {

// Null when there is none. A key that is missing in the table of constants is looked up among the advert counters.
const RawJson* GetConstObject(const Farm& farm, std::string_view key);
bool HasConst(const Farm& farm, std::string_view key);
std::int32_t GetConstInt(const Farm& farm, std::string_view key);
std::int64_t GetConstLong(const Farm& farm, std::string_view key);
double GetConstDouble(const Farm& farm, std::string_view key);
bool GetConstBool(const Farm& farm, std::string_view key);
std::string GetConstString(const Farm& farm, std::string_view key);

// The limit of an advert at the player's level. Some limits differ for players who have a buff against adverts.
const RawJson* GetAdvCounter(const Farm& farm, std::string_view id);

const RawJson* GetPlayerCustomObject(const Net::AuthResponse::Player& player, const CustomKey& key);
std::int64_t GetPlayerCustomLong(const Net::AuthResponse::Player& player, const CustomKey& key);
bool GetPlayerCustomBool(const Net::AuthResponse::Player& player, const CustomKey& key);
std::string GetPlayerCustomString(const Net::AuthResponse::Player& player, const CustomKey& key);
void SetPlayerCustomObject(OwnFarm& farm, const CustomKey& key, RawJson value);
void SetPlayerCustomLong(OwnFarm& farm, const CustomKey& key, std::int64_t value);
std::int64_t IncPlayerCustomLong(OwnFarm& farm, const CustomKey& key, std::int64_t by = 1);

// How much of a type the player has received as rewards so far.
std::int64_t GetPlayerDrops(const Net::AuthResponse::Player& player, std::string_view type);
void IncPlayerDrops(Net::AuthResponse::Player& player, std::string_view type, std::int64_t by);
void IncPlayerDrops(Net::AuthResponse::Player& player, const std::vector<Net::AuthResponse::Consum>& rewards);

}  // namespace ProjectUtils

// Convert a stored JSON value. `what` names the value in the warning that is logged when it can't be converted.
namespace Constants {

std::int64_t Long(const RawJson* value, std::string_view what);
double Double(const RawJson* value, std::string_view what);
bool Bool(const RawJson* value, std::string_view what);
std::string Text(const RawJson* value);

}  // namespace Constants
