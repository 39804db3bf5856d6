#pragma once

#include <cstdint>
#include <string_view>

#include "rules/Farm.h"

namespace Net::Static {
struct ChainTaskData;
}

// Chain tasks: a series of small goals with rewards, from the level "chainTasksMinLevel" on. All of them are counted at the
// same time, but the main screen shows only one.
namespace ChainTaskUtils {

// Call it at a login and at each new level. Starts the chain, or updates it to the current configuration.
void Update(OwnFarm& farm);
// Counts progress of a task. Returns false when no goal counts it.
bool AddCounter(OwnFarm& farm, const Net::Static::TaskData& task, std::int64_t amount);

struct Shown {
    const Net::AuthResponse::ChainTask* Task = nullptr;
    const Net::Static::ChainTaskData* Data = nullptr;
};
// A completed goal whose reward hasn't been taken, otherwise the current goal. Both members are null when there is none.
Shown GetActualChainTask(const Farm& farm);

// Chooses the next current goal. Call it after the reward of the current one has been taken.
void ChooseNext(OwnFarm& farm);

}  // namespace ChainTaskUtils
