#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "rules/Farm.h"

// Adding and removing buildings, for example when a cleared stone leaves a chest or a building site is finished. Tasks that
// count buildings of the kind are updated.
namespace Replacement {

using BuildPtr = std::shared_ptr<Net::AuthResponse::Build>;

// Gives the building an id and adds it to the farm with its first slots. The game and the server assign the same ids: first the
// building's, then those of its slots.
void Add(OwnFarm& farm, const BuildPtr& build);
BuildPtr Create(OwnFarm& farm, std::string_view kind, std::int64_t x, std::int64_t y);
void Remove(OwnFarm& farm, BuildPtr build);  // together with its slots

}  // namespace Replacement
