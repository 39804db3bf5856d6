#include "game/progress/TaskUtils.h"

#include "game/core/GameFarm.h"
#include "rules/Tasks.h"

namespace TaskUtils {

void ProcessByType(TaskType type, std::int64_t amount, Vec3, bool, std::string_view payload, bool) {
    Farm farm = MyFarm();
    farm.effects.Progress(farm, type, amount, payload);
}

void AddConsum(const ProjectUtils::Consums& gained, Vec3, bool) {
    Farm farm = MyFarm();
    AddConsum(farm, gained);
}

void RemoveConsum(const ProjectUtils::Consums& spent, Vec3, bool) {
    Farm farm = MyFarm();
    RemoveConsum(farm, spent);
}

}  // namespace TaskUtils
