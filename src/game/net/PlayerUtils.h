#pragma once

#include <functional>
#include <string>

#include "game/core/Callback.h"
#include "rules/TaskType.h"

// What the player's account can ask of the server. Only the confirmed clean-up changes anything here; of the rest the callers
// apply the replies.
namespace PlayerUtils {

void NullMe(Reply done = {}, Failure failed = {});  // deletes the account
void ChangeID(const std::string& newUid, Reply done, Failure failed);
void CompleteTutorialStep(const std::string& id, bool skipped, Reply done = {}, Failure failed = {});
void UpdateCountersAndTimers(Reply done, Failure failed);
void CacheCleared(Reply done = {}, Failure failed = {});  // tells that a clean-up which the server asked for is done

}  // namespace PlayerUtils
