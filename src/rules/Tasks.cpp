#include "rules/Tasks.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <string>
#include <unordered_map>

#include "base/EnumName.h"
#include "base/Log.h"
#include "base/Lookup.h"
#include "base/StringUtils.h"
#include "records/Consum.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/ChainTasks.h"
#include "rules/Contest.h"
#include "rules/Lighthouse.h"
#include "rules/PiggyBank.h"
#include "rules/Seasons.h"

namespace TaskUtils {

namespace {

constexpr int kTypes = kEnumCount<TaskType>;

}  // namespace

// The tasks by type and payload. It is built once for each configuration, because tasks are looked up dozens of times a second.
struct TaskIndex {
    struct OfType {
        std::vector<const TaskData*> All, OfAnything;
        std::unordered_map<std::string_view, std::vector<const TaskData*>> ByPayload;
    };
    std::array<OfType, kTypes> Types;

    explicit TaskIndex(const Net::Static::Static& config) {
        for (const TaskData& task : config.TaskDatas) {
            int type = 0;
            while (type < kTypes && !StringUtils::EqualsIgnoreCase(EnumName(TaskType(type)), task.Type)) ++type;
            if (type < kTypes)
                Types[std::size_t(type)].All.push_back(&task);
            else
                LogLine(LogLevel::Warning, "TASK_TYPE  = " + task.Type + " not found on TaskDatas!!!");
        }
        for (OfType& type : Types) {
            for (const TaskData* task : type.All)
                for (const std::string& payload : task->AcceptablePayloads) type.ByPayload[payload];
            for (const TaskData* task : type.All) {
                const auto& accepted = task->AcceptablePayloads;
                if (accepted.empty()) type.OfAnything.push_back(task);
                for (auto& [payload, tasks] : type.ByPayload)
                    if (accepted.empty() || Contains(accepted, payload)) tasks.push_back(task);
            }
        }
    }
};

namespace {

const TaskIndex::OfType& Index(const Net::Static::Static& config, TaskType type) {
    static const TaskIndex::OfType kNone;
    if (int(type) < 0 || int(type) >= kTypes) return kNone;
    if (!config.TaskIndex) config.TaskIndex = std::make_shared<const TaskIndex>(config);
    return static_cast<const TaskIndex*>(config.TaskIndex.get())->Types[std::size_t(type)];
}

// ---- trackers

struct Progress {
    const TaskData& Task;
    std::int64_t Amount;
    std::string_view Payload;
    bool CheckUniq;
};

// Counts only for the first achievement with this task.
bool CountAchiev(OwnFarm& farm, const Progress& progress) {
    const auto& all = farm.config.AchievDatas;
    const auto data = std::find_if(all.begin(), all.end(),
                                   [&](const auto& row) { return !row.TaskId.empty() && row.TaskId == progress.Task.Id; });
    if (data == all.end()) return false;
    auto& mine = farm.player.Achievs;
    auto achiev = std::find_if(mine.begin(), mine.end(), [&](const auto& one) { return one.Id == data->Id; });
    if (achiev == mine.end()) achiev = mine.insert(mine.end(), {data->Id, 0, 0});
    if (!data->Loop && achiev->Level >= std::ssize(data->Levels)) return false;
    achiev->Count = progress.Task.IsSetMode ? progress.Amount : achiev->Count + progress.Amount;
    return true;
}

bool CountContest(OwnFarm& farm, const Progress& progress) {
    return ContestUtils::Count(farm, progress.Task.Id, progress.Amount);
}
bool CountChainTasks(OwnFarm& farm, const Progress& progress) {
    return ChainTaskUtils::AddCounter(farm, progress.Task, progress.Amount);
}

// Returns true only when a stage was completed.
bool CountSeason(OwnFarm& farm, const Progress& progress) {
    return SeasonUtils::AddCounter(farm, progress.Task, progress.Amount, progress.Payload, progress.CheckUniq);
}

bool CountPiggyBank(OwnFarm& farm, const Progress& progress) { return PiggyBankUtils::AddCounter(farm, progress.Task); }

// TaskData::ProcBy tells which of these count a task. They are called in this order. `count` returns false when nothing
// changed.
struct Tracker {
    const char* key;
    bool (*count)(OwnFarm& farm, const Progress& progress);
};
constexpr Tracker kTrackers[] = {
    {"achievs", CountAchiev},        {"rating", CountContest},      {"season", CountSeason},
    {"chainTasks", CountChainTasks}, {"piggyBank", CountPiggyBank},
};

}  // namespace

const std::vector<const TaskData*>& TasksFor(const Net::Static::Static& config, TaskType type, std::string_view payload) {
    const auto& tasks = Index(config, type);
    const auto found = payload.empty() ? tasks.ByPayload.end() : tasks.ByPayload.find(payload);
    return found == tasks.ByPayload.end() ? tasks.OfAnything : found->second;
}

void ProcessByType(OwnFarm& farm, TaskType type, std::int64_t amount, std::string_view payload, bool checkUniq) {
    for (const TaskData* task : TasksFor(farm.config, type, payload)) ProcessTask(farm, *task, amount, payload, checkUniq);
}

void ProcessTask(OwnFarm& farm, const TaskData& task, std::int64_t amount, std::string_view payload, bool checkUniq) {
    for (const Tracker& tracker : kTrackers)
        if (ValueOf(task.ProcBy, tracker.key) && tracker.count(farm, {task, amount, payload, checkUniq}))
            farm.effects.TaskCounted(farm, tracker.key);
}

const TaskData* FindOpen(const Farm& farm, std::string_view id) {
    const TaskData* task = farm.config.FindTask(id);
    const bool isClosed = Contains(Index(farm.config, TaskType::LIGHTHOUSE_FILL).All, task) && !LighthouseUtils::IsOpen(farm);
    return isClosed ? nullptr : task;
}

std::int64_t GetNumberOfBuildings(const Farm& farm, const TaskData& task) {
    if (!Contains(Index(farm.config, TaskType::BUILDS_BUY_MAX).All, &task)) return 0;
    return std::ranges::count_if(farm.player.Builds,
                                 [&](const auto& build) { return Contains(task.AcceptablePayloads, build->Type); });
}

void ProcessBuildsMaxTask(OwnFarm& farm, std::string_view buildId) {
    for (const TaskData* task : Index(farm.config, TaskType::BUILDS_BUY_MAX).All)
        if (Contains(task->AcceptablePayloads, buildId)) ProcessTask(farm, *task, GetNumberOfBuildings(farm, *task));
}

void ProcessSellUnique(OwnFarm& farm, std::string_view productType) {
    const auto& tasks = Index(farm.config, TaskType::MARKETS_SELL).All;
    const auto task =
        std::find_if(tasks.begin(), tasks.end(), [](const TaskData* one) { return one->Id == "sell_different_products"; });
    if (task == tasks.end()) return;
    const auto& sold = farm.player.Service.SoldProducts;
    const bool again = Contains(sold, productType);
    for (const Tracker& tracker : kTrackers) {
        const std::string_view key = tracker.key;
        if (key == "piggyBank" || (key == "achievs" && again)) continue;
        if (ValueOf((*task)->ProcBy, key) && tracker.count(farm, {**task, 1, productType, true}))
            farm.effects.TaskCounted(farm, key);
    }
}

void AddConsum(OwnFarm& farm, const std::vector<Net::AuthResponse::Consum>& gained) {
    for (const auto& one : gained) farm.effects.Progress(farm, TaskType::CONSUMS_INCREASE, std::abs(one.Amount), one.Type);
}

void RemoveConsum(OwnFarm& farm, const std::vector<Net::AuthResponse::Consum>& spent) {
    for (const auto& one : spent) farm.effects.Progress(farm, TaskType::CONSUMS_DECREASE, std::abs(one.Amount), one.Type);
}

}  // namespace TaskUtils

void Effects::Progress(OwnFarm& farm, TaskType type, std::int64_t amount, std::string_view payload) {
    TaskUtils::ProcessByType(farm, type, amount, payload);
}
