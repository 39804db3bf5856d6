#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "records/Custom.h"
#include "rules/Farm.h"
#include "rules/Refusal.h"

enum class StorageType : int { Barn = 0, Silo = 1 };

// The goods that the player owns, and the storages for them.
namespace Inventory {

// Empty for a type that takes no room in a storage, such as coins.
std::optional<StorageType> StorageOf(const Net::Static::Static& config, std::string_view type);
std::string_view StorageName(StorageType storage);  // "barn", "silo"
// The keys of the storage's values in Player::Custom.
Custom CapacityKey(StorageType storage);
Custom FilledKey(StorageType storage);
Custom LevelKey(StorageType storage);

std::int64_t Owned(const Net::AuthResponse::Player& player, std::string_view type);
// Changes the owned amount, which may become negative, and updates how full the storage is.
void Change(OwnFarm& farm, std::string_view type, std::int64_t by);
// Computes again how full both storages are, in case the configuration has changed. Goods that are no longer in it take no
// room.
void Recount(OwnFarm& farm);

// How many goods fit into the storage, rounded up to a multiple of 5. `factor` is CapacityFactor: what buffs add.
std::int64_t Capacity(const Net::AuthResponse::Player& player, StorageType storage, float factor);
float CapacityFactor(const Farm& farm, StorageType storage);
// Whether the type's storage holds more than twice its capacity. The server refuses to collect more goods only then. The game
// stops at the capacity, but gifts and purchases are always accepted, so a storage can legally be overfull.
bool IsFarOverfull(const Farm& farm, std::string_view type);

// Add or remove goods through Farm::effects. Take returns false and takes nothing when the player doesn't have enough.
void Give(OwnFarm& farm, const std::vector<Net::AuthResponse::Consum>& goods);
bool Take(OwnFarm& farm, const std::vector<Net::AuthResponse::Consum>& prices);

// The price in rubies of all missing goods together. The sum is rounded, not each item, and is at least 1.
std::int64_t RubyPrice(const Net::Static::Static& config, const std::vector<Net::AuthResponse::Consum>& missing);
// Whether the player may buy these goods for rubies, and has enough rubies. Money, buffs and tickets can't be bought that way.
Refusal MayBuy(const Farm& farm, const std::vector<Net::AuthResponse::Consum>& missing);

// Adds to the entry of the same type, or appends a new entry. ProjectUtils::Uniquelize merges a whole list like that.
void AddTo(std::vector<Net::AuthResponse::Consum>& list, const Net::AuthResponse::Consum& more);

}  // namespace Inventory

namespace ProjectUtils {

bool IsEnough(const Farm& farm, const Net::AuthResponse::Consum& price);
bool CheckIsCanBuy(const Farm& farm, const std::vector<Net::AuthResponse::Consum>& prices);

// The price in rubies of one kind of missing goods; 0 for an unknown product.
std::int64_t GetConsumRubyPrice(const Net::Static::Static& config, const Net::AuthResponse::Consum& consum);

// The rewards that are available at the player's level, each with its minimum amount.
std::vector<Net::AuthResponse::Consum> GetRewards(const Farm& farm, const std::vector<Net::Static::RewardElement>& rows);

std::vector<Net::AuthResponse::Consum> Uniquelize(const std::vector<Net::AuthResponse::Consum>& list);

}  // namespace ProjectUtils
