#pragma once

#include <cstdint>
#include <vector>

#include "rules/Farm.h"
#include "rules/Inventory.h"

// Upgrades of the barn and the silo.
namespace Storage {

struct Upgrade {
    std::vector<Net::AuthResponse::Consum> Price;
    std::int64_t Delta = 0;  // additional capacity, before buffs
};
// The next upgrade; null when the configuration lacks its level. From the constant "storageCapLevel" on all upgrades are the
// same.
std::optional<Upgrade> NextUpgrade(const Farm& farm, StorageType storage);
// The caller takes the price.
void Grow(OwnFarm& farm, StorageType storage, std::int64_t delta);

}  // namespace Storage
