#pragma once

#include <string>

#include "game/core/Callback.h"

namespace Requests {
struct PlayerUpdateCountersAndTimersResponse;
}

// Requests about the player's account. Only CacheCleared changes data of the game; the callers of the others apply the replies.
namespace PlayerUtils {

void NullMe(Callback<> done = {}, Failure failed = {});  // deletes the account
void ChangeID(const std::string& newUid, Callback<> done, Failure failed);
void CompleteTutorialStep(const std::string& id, bool skipped, Callback<> done = {}, Failure failed = {});
void UpdateCountersAndTimers(Callback<Requests::PlayerUpdateCountersAndTimersResponse&> done, Failure failed);
// Confirms that a clean-up for which the server has asked is done.
void CacheCleared(Callback<> done = {}, Failure failed = {});

}  // namespace PlayerUtils
