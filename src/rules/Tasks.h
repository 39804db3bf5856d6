#pragma once

#include <string_view>
#include <vector>

#include "rules/Farm.h"
#include "rules/TaskType.h"

// Counts what the player does for achievements, seasons, chain tasks, the piggy bank and the contest. The game never sends its
// progress. The game and the server count independently, so every call on one side needs the same call on the other.
namespace TaskUtils {

using TaskData = Net::Static::TaskData;

// The tasks of the type that accept the payload, in the order of the configuration. Without a payload, those that accept
// everything.
const std::vector<const TaskData*>& TasksFor(const Net::Static::Static& config, TaskType type, std::string_view payload);

// Most callers use Effects::Progress instead. `checkUniq`: a season's task counts each payload only once.
void ProcessByType(OwnFarm& farm, TaskType type, std::int64_t amount, std::string_view payload = {}, bool checkUniq = false);
void ProcessTask(OwnFarm& farm, const TaskData& task, std::int64_t amount, std::string_view payload = {}, bool checkUniq = false);
// Call it after a building of the kind was added or removed. Updates the tasks that count how many buildings there are.
void ProcessBuildsMaxTask(OwnFarm& farm, std::string_view buildId);
// Null when the task can't be done: it is no longer in the configuration, or it needs the lighthouse and the configuration has
// disabled that.
const TaskData* FindOpen(const Farm& farm, std::string_view id);
std::int64_t GetNumberOfBuildings(const Farm& farm, const TaskData& task);  // for tasks that count buildings; 0 for others
// Counts a product that is put up for sale. Call it before the product is added to SoldProducts.
void ProcessSellUnique(OwnFarm& farm, std::string_view productType);

void AddConsum(OwnFarm& farm, const std::vector<Net::AuthResponse::Consum>& gained);
void RemoveConsum(OwnFarm& farm, const std::vector<Net::AuthResponse::Consum>& spent);

}  // namespace TaskUtils
