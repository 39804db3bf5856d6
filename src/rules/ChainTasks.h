#pragma once

#include <cstdint>
#include <string_view>

#include "rules/Farm.h"

namespace Net::Static {
struct ChainTaskData;
}

// Small goals one after the other, each with a reward. From the constant "chainTasksMinLevel" on the player follows them; all
// count at the same time, and the sign on the main screen shows one.
namespace ChainTaskUtils {

// At a login and with each new level: the chain begins, or goes on with what the configuration has now.
void Follow(OwnFarm& farm);
// Something was done. False: nobody counts it.
bool AddCounter(OwnFarm& farm, const Net::Static::TaskData& task, std::int64_t amount);

struct Shown {
    const Net::AuthResponse::ChainTask* Task = nullptr;
    const Net::Static::ChainTaskData* Data = nullptr;
};
// Whose reward waits, else the current one; both null when there is none.
Shown GetActualChainTask(const Farm& farm);

// The current one was rewarded.
void GoOn(OwnFarm& farm);

}  // namespace ChainTaskUtils
