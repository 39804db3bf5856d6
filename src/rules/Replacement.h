#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "rules/Farm.h"

// Something leaves the farm, and something else may take its place: a cleared stone leaves a chest, a finished site is the
// building. Tasks hear how many there are now of its kind.
namespace Replacement {

using BuildPtr = std::shared_ptr<Net::AuthResponse::Build>;

// The record joins the farm with its first slots. Game and server count ids alike: the building's own, then its slots'.
void Add(OwnFarm& farm, const BuildPtr& build);
BuildPtr Create(OwnFarm& farm, std::string_view kind, std::int64_t x, std::int64_t y);
void Remove(OwnFarm& farm, BuildPtr build);  // out of the record, with its slots

}  // namespace Replacement
