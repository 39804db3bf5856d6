#pragma once

#include <cstdint>
#include <string_view>

#include "records/Consum.h"
#include "rules/Farm.h"

namespace Net::Static {
struct TaskData;
}

// The billboard's daily contest: the players who do most of one task win. The server keeps the table of places. Between its
// updates, the game and the server both move the player up as the player's score grows.
namespace ContestUtils {

std::int64_t MinLevel(const Farm& farm);  // the player's level from which the contest is available
bool IsRewardAvailable(const Farm& farm);
Net::AuthResponse::Consum RewardOf(const Farm& farm, std::int64_t place);
bool CanDo(const Farm& farm, const Net::Static::TaskData& task);  // whether the farm has the building that the task needs
// Adds to the player's score. Returns false when the contest has another task or is over.
bool Count(OwnFarm& farm, std::string_view task, std::int64_t amount);

}  // namespace ContestUtils
