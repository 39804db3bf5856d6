#pragma once

#include <cstdint>
#include <vector>

#include "rules/Farm.h"
#include "rules/Inventory.h"

// Barn and silo grow level by level.
namespace Storage {

struct Upgrade {
    std::vector<Net::AuthResponse::Consum> Price;
    std::int64_t Delta = 0;  // more room, before buffs
};
// The next one; null when the configuration has no such level. From some level on all are alike.
std::optional<Upgrade> NextUpgrade(const Farm& farm, StorageType storage);
// The price is the caller's.
void Grow(OwnFarm& farm, StorageType storage, std::int64_t delta);

}  // namespace Storage
