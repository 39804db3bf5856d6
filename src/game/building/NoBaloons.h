#pragma once

#include <cstdint>

// Sites whose balloons have flown away, and broken buildings whose arrow has done its work. This device remembers them.
namespace NoBaloons {

bool Has(std::int64_t building);
void Add(std::int64_t building);
void Remove(std::int64_t building);

}  // namespace NoBaloons
