#pragma once

#include <cstdint>

// The building sites and broken buildings whose price the player has already looked at. They no longer attract attention: the
// sites lose their balloons, the broken buildings their arrows. Stored on this device.
namespace SeenPrices {

bool Has(std::int64_t building);
void Add(std::int64_t building);
void Remove(std::int64_t building);

}  // namespace SeenPrices
