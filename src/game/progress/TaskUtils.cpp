#include "game/progress/TaskUtils.h"

#include "game/core/GameFarm.h"
#include "rules/Tasks.h"

namespace TaskUtils {

void ProcessByType(TaskType type, std::int64_t amount, Vec3, bool, std::string_view payload, bool) {
    Farm farm = MyFarm();
    farm.effects.Progress(farm, type, amount, payload);
}

void ProcessBuildsMaxTask(std::string_view buildId, Vec3 position, bool isUI) { ProcessByType(TaskType::BUILDS_BUY_MAX, 0, position, isUI, buildId); }

void ProcessSellUnique(std::string_view productType, Vec3 position, bool isUI) {
    ProcessByType(TaskType::MARKETS_SELL, 1, position, isUI, productType, true);
}

void AddConsum(const ProjectUtils::Consum& gained, Vec3 position, bool isUI) { AddConsum(ProjectUtils::Consums{gained}, position, isUI); }
void AddConsum(const ProjectUtils::Consums& gained, Vec3, bool) {
    Farm farm = MyFarm();
    AddConsum(farm, gained);
}

void RemoveConsum(const ProjectUtils::Consum& spent, Vec3 position, bool isUI) { RemoveConsum(ProjectUtils::Consums{spent}, position, isUI); }
void RemoveConsum(const ProjectUtils::Consums& spent, Vec3, bool) {
    Farm farm = MyFarm();
    RemoveConsum(farm, spent);
}

const Net::Static::TaskData* GetTaskDataById(std::string_view id) { return MyFarm().config.FindTask(id); }

}  // namespace TaskUtils
