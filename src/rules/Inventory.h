#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "records/Custom.h"
#include "rules/Farm.h"
#include "rules/Refusal.h"

enum class StorageType : int { Barn = 0, Silo = 1 };

// What the player owns and where it is kept.
namespace Inventory {

// None for what needs no room.
std::optional<StorageType> StorageOf(const Net::Static::Static& config, std::string_view type);
std::string_view StorageName(StorageType storage);  // "barn", "silo"
// What the player's record says of it.
Custom CapacityKey(StorageType storage);
Custom FilledKey(StorageType storage);
Custom LevelKey(StorageType storage);

std::int64_t Owned(const Net::AuthResponse::Player& player, std::string_view type);
// Changes the owned amount, also below zero, and with it how full its storage is.
void Change(OwnFarm& farm, std::string_view type, std::int64_t by);
// How full the storages are by the tables of today. Goods that these have no longer take no room until they are back.
void Recount(OwnFarm& farm);

// Room for so many goods; always a multiple of 5. The factor comes from buffs.
std::int64_t Capacity(const Net::AuthResponse::Player& player, StorageType storage, float factor);
float CapacityFactor(const Farm& farm, StorageType storage);
// Twice as much lies there as there is room for. Presents and purchases always find a place, but a game gathers nothing more as
// soon as its storage is full; the server need not know that moment as exactly.
bool IsCrammed(const Farm& farm, std::string_view type);

// Give and take through the farm's effects. Take returns false, and takes nothing, when there is not enough.
void Give(OwnFarm& farm, const std::vector<Net::AuthResponse::Consum>& goods);
bool Take(OwnFarm& farm, const std::vector<Net::AuthResponse::Consum>& prices);

// What all that is missing for something costs in rubies: rounded once, at least 1.
std::int64_t RubyPrice(const Net::Static::Static& config, const std::vector<Net::AuthResponse::Consum>& missing);
// Goods that can be had for rubies: everything with a price but money itself.
Refusal MayBuy(const Farm& farm, const std::vector<Net::AuthResponse::Consum>& missing);

// Keeps one line a type, in the order in which the types first appear; ProjectUtils::Uniquelize makes such a list.
void AddTo(std::vector<Net::AuthResponse::Consum>& list, const Net::AuthResponse::Consum& more);

}  // namespace Inventory

namespace ProjectUtils {

bool IsEnough(const Farm& farm, const Net::AuthResponse::Consum& price);
bool CheckIsCanBuy(const Farm& farm, const std::vector<Net::AuthResponse::Consum>& prices);

// What the missing amount of a product costs in rubies.
std::int64_t GetConsumRubyPrice(const Net::Static::Static& config, const Net::AuthResponse::Consum& consum);

// The rows of a reward list that the player's level allows, each with its lowest amount.
std::vector<Net::AuthResponse::Consum> GetRewards(const Farm& farm, const std::vector<Net::Static::RewardElement>& rows);

std::vector<Net::AuthResponse::Consum> Uniquelize(const std::vector<Net::AuthResponse::Consum>& list);

}  // namespace ProjectUtils
