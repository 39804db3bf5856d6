#pragma once

#include <cstdint>
#include <string_view>

#include "base/Vector.h"
#include "game/core/Inventory.h"
#include "rules/TaskType.h"

// Tells the tasks, achievements and seasons what the player has done, and where, so that their signs fly from there.
namespace TaskUtils {

void ProcessByType(TaskType type, std::int64_t amount, Vec3 position, bool isUI = false, std::string_view payload = {},
                   bool checkUniq = false);
void AddConsum(const ProjectUtils::Consums& gained, Vec3 position, bool isUI = false);
void RemoveConsum(const ProjectUtils::Consums& spent, Vec3 position, bool isUI = false);

}  // namespace TaskUtils
