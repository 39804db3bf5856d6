#include "rules/Tasks.h"

#include <cstdlib>

#include "rules/TaskType.h"

namespace TaskUtils {

void AddConsum(Farm& farm, const std::vector<Net::AuthResponse::Consum>& gained) {
    for (const auto& one : gained) farm.effects.Progress(farm, TaskType::CONSUMS_INCREASE, std::abs(one.Amount), one.Type);
}

void RemoveConsum(Farm& farm, const std::vector<Net::AuthResponse::Consum>& spent) {
    for (const auto& one : spent) farm.effects.Progress(farm, TaskType::CONSUMS_DECREASE, std::abs(one.Amount), one.Type);
}

}  // namespace TaskUtils
