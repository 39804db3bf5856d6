#pragma once

#include <cstdint>
#include <string_view>

#include "records/Consum.h"
#include "rules/Farm.h"

namespace Net::Static {
struct TaskData;
}

// The billboard's contest: who does most of one thing on a day. The server keeps the places; what the player does meanwhile lets
// him climb on both sides.
namespace ContestUtils {

std::int64_t MinLevel(const Farm& farm);  // from which on the billboard concerns the player
bool IsRewardAvailable(const Farm& farm);
Net::AuthResponse::Consum RewardOf(const Farm& farm, std::int64_t place);
bool CanDo(const Farm& farm, const Net::Static::TaskData& task);  // what it is about stands on the farm
// False when it isn't what the contest is about, or when it runs no more.
bool Count(OwnFarm& farm, std::string_view task, std::int64_t amount);

}  // namespace ContestUtils
