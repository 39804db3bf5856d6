#pragma once

#include <cstdint>

// The building sites whose balloons have flown away, and the broken buildings that need no arrow any more. Stored on this
// device.
namespace NoBaloons {

bool Has(std::int64_t building);
void Add(std::int64_t building);
void Remove(std::int64_t building);

}  // namespace NoBaloons
