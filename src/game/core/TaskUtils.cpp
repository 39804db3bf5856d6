#include "game/core/TaskUtils.h"

#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "rules/Tasks.h"

namespace TaskUtils {

namespace {
OwnFarm At(Vec3 position, bool isUI) {
    Place = {position, isUI};
    return MyFarm();
}
}  // namespace

void ProcessByType(TaskType type, std::int64_t amount, Vec3 position, bool isUI, std::string_view payload, bool checkUniq) {
    OwnFarm farm = At(position, isUI);
    ProcessByType(farm, type, amount, payload, checkUniq);
}

void ProcessBuildsMaxTask(std::string_view buildId, Vec3 position, bool isUI) {
    OwnFarm farm = At(position, isUI);
    ProcessBuildsMaxTask(farm, buildId);
}

void ProcessSellUnique(std::string_view productType, Vec3 position, bool isUI) {
    OwnFarm farm = At(position, isUI);
    ProcessSellUnique(farm, productType);
}

void AddConsum(const Consum& gained, Vec3 position, bool isUI) { AddConsum(Consums{gained}, position, isUI); }
void AddConsum(const Consums& gained, Vec3 position, bool isUI) {
    OwnFarm farm = At(position, isUI);
    AddConsum(farm, gained);
}

void RemoveConsum(const Consum& spent, Vec3 position, bool isUI) { RemoveConsum(Consums{spent}, position, isUI); }
void RemoveConsum(const Consums& spent, Vec3 position, bool isUI) {
    OwnFarm farm = At(position, isUI);
    RemoveConsum(farm, spent);
}

}  // namespace TaskUtils
