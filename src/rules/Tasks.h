#pragma once

#include <string_view>
#include <vector>

#include "rules/Farm.h"
#include "rules/TaskType.h"

// Counts what the player does for achievements, seasons and the like. Both sides count alike, because the game never sends its
// progress: what one of them reports the other must report, too.
namespace TaskUtils {

using TaskData = Net::Static::TaskData;

// The tasks of the type that accept the payload, in the configuration's order. Without a payload: those that accept anything.
const std::vector<const TaskData*>& TasksFor(const Net::Static::Static& config, TaskType type, std::string_view payload);

// Other reports come as Effects::Progress. `checkUniq`: a season counts each payload once.
void ProcessByType(OwnFarm& farm, TaskType type, std::int64_t amount, std::string_view payload = {}, bool checkUniq = false);
void ProcessTask(OwnFarm& farm, const TaskData& task, std::int64_t amount, std::string_view payload = {}, bool checkUniq = false);
// After a building of the kind came or went for good: the tasks hear how many there are now.
void ProcessBuildsMaxTask(OwnFarm& farm, std::string_view buildId);
// Null when nobody can do it: the tables have it no longer, or its place is closed.
const TaskData* FindOpen(const Farm& farm, std::string_view id);
std::int64_t BuildingsOf(const Farm& farm, const TaskData& task);  // that many; 0 for other tasks
// A product was put up for sale; before it is noted among those sold.
void ProcessSellUnique(OwnFarm& farm, std::string_view productType);

void AddConsum(OwnFarm& farm, const std::vector<Net::AuthResponse::Consum>& gained);
void RemoveConsum(OwnFarm& farm, const std::vector<Net::AuthResponse::Consum>& spent);

}  // namespace TaskUtils
