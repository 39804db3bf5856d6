#include "rules/ChainTasks.h"

#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Constants.h"
#include "rules/Tasks.h"

namespace ChainTaskUtils {

namespace {

using Net::AuthResponse::ChainTask;
using Net::Static::ChainTaskData;

std::int64_t MinLevel(const Farm& farm) { return ProjectUtils::GetConstLong(farm, "chainTasksMinLevel"); }

// Whether the goal is enabled and can be done.
bool IsAsked(const Farm& farm, const ChainTaskData& data) { return data.IsEnabled && TaskUtils::FindOpen(farm, data.TaskId); }

const ChainTask* Find(const Farm& farm, std::string_view id) {
    const auto& started = farm.player.ChainTasks->InProgress;
    const auto found = started.find(id);
    return found == started.end() ? nullptr : &found->second;
}

// If the goal asks for a number of buildings, those that the player already has count.
void CountBuildings(const Farm& farm, const ChainTaskData& data, ChainTask& task) {
    if (const auto* counted = farm.config.FindTask(data.TaskId))
        task.Count = std::max(task.Count, TaskUtils::GetNumberOfBuildings(farm, *counted));
    task.IsCompleted = task.Count >= data.Amount;
}

ChainTask& GetOrCreate(OwnFarm& farm, const ChainTaskData& data) {
    auto& started = farm.player.ChainTasks->InProgress;
    if (const auto found = started.find(data.Id); found != started.end()) return found->second;
    ChainTask& task = started[data.Id];
    task = {data.Id, data.Preset};
    CountBuildings(farm, data, task);
    return task;
}

// How much the player has done of the task since the first goal with it began.
std::int64_t DoneSoFar(const Farm& farm, std::string_view taskId) {
    std::int64_t done = 0;
    for (const auto& [id, task] : farm.player.ChainTasks->InProgress)
        if (farm.config.FindChainTask(id)->TaskId == taskId) done = std::max(done, task.Count);
    if (done == 0) return 0;
    for (const auto& achiev : farm.player.Achievs)  // achievements go on counting after a goal is reached
        if (const auto* data = farm.config.FindAchiev(achiev.Id); data && data->TaskId == taskId)
            done = std::max(done, achiev.Count);
    return done;
}

}  // namespace

void Update(OwnFarm& farm) {
    auto& chain = *farm.player.ChainTasks;
    if (chain.MinLevel < 0 || farm.player.Level < MinLevel(farm)) return;
    chain.MinLevel = farm.player.Level;
    std::erase_if(chain.InProgress, [&](const auto& one) { return !farm.config.FindChainTask(one.first); });
    for (auto& [id, task] : chain.InProgress)  // the configuration may ask for less than before
        if (!task.IsCompleted) CountBuildings(farm, *farm.config.FindChainTask(id), task);
    for (const ChainTaskData& data : farm.config.ChainTaskDatas) {  // or have new goals, which start with what was already done
        if (Find(farm, data.Id) || data.ToLevel < chain.MinLevel || !IsAsked(farm, data)) continue;
        if (const std::int64_t done = DoneSoFar(farm, data.TaskId)) {
            ChainTask& task = GetOrCreate(farm, data);
            task.Count = std::max(task.Count, done);
            task.IsCompleted = task.Count >= data.Amount;
        }
    }
    const auto* current = Find(farm, chain.CurrentChainTaskId);
    if (!current || current->IsRewarded || (!current->IsCompleted && !IsAsked(farm, *farm.config.FindChainTask(current->Id))))
        ChooseNext(farm);
}

bool AddCounter(OwnFarm& farm, const Net::Static::TaskData& task, std::int64_t amount) {
    const auto& chain = *farm.player.ChainTasks;
    const bool onlyCurrent = chain.MinLevel < MinLevel(farm);
    bool counted = false;
    for (const ChainTaskData& data : farm.config.ChainTaskDatas) {
        if (data.TaskId != task.Id || !IsAsked(farm, data) || (onlyCurrent && data.Id != chain.CurrentChainTaskId)) continue;
        const ChainTask* begun = Find(farm, data.Id);
        if (begun ? begun->IsCompleted || begun->IsRewarded : data.ToLevel < chain.MinLevel) continue;
        const std::int64_t before = begun ? begun->Count : -1;
        ChainTask& mine = GetOrCreate(farm, data);  // counts existing buildings, so it may be completed already
        if (!mine.IsCompleted) mine.Count = task.IsSetMode ? amount : mine.Count + amount;
        mine.IsCompleted = mine.Count >= data.Amount;
        if (mine.Count != before) farm.effects.ChainTaskCounted(farm, mine);
        counted = true;
    }
    return counted;
}

Shown GetActualChainTask(const Farm& farm) {
    Shown shown;
    for (const auto& [id, task] : farm.player.ChainTasks->InProgress) {
        const auto* data = farm.config.FindChainTask(id);
        if (data && task.IsCompleted && !task.IsRewarded && (!shown.Data || data->Order < shown.Data->Order))
            shown = {&task, data};
    }
    if (shown.Task) return shown;
    const std::string& current = farm.player.ChainTasks->CurrentChainTaskId;
    return {Find(farm, current), farm.config.FindChainTask(current)};
}

void ChooseNext(OwnFarm& farm) {
    auto& chain = *farm.player.ChainTasks;
    chain.CurrentChainTaskId.clear();
    if (chain.MinLevel < 0) return;
    const ChainTaskData* next = nullptr;
    for (const ChainTaskData& data : farm.config.ChainTaskDatas) {
        const ChainTask* mine = Find(farm, data.Id);
        if (data.ToLevel < chain.MinLevel || !IsAsked(farm, data) || (mine && (mine->IsCompleted || mine->IsRewarded))) continue;
        if (!next || data.Order < next->Order) next = &data;
    }
    if (!next) return;
    chain.CurrentChainTaskId = next->Id;
    GetOrCreate(farm, *next);
}

}  // namespace ChainTaskUtils
