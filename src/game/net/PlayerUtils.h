#pragma once

#include <string>

#include "game/core/Callback.h"

namespace Requests {
struct PlayerUpdateCountersAndTimersResponse;
}

// What the player's account can ask of the server. Only the confirmed clean-up changes anything here; of the rest the callers
// apply the replies.
namespace PlayerUtils {

void NullMe(Callback<> done = {}, Failure failed = {});  // deletes the account
void ChangeID(const std::string& newUid, Callback<> done, Failure failed);
void CompleteTutorialStep(const std::string& id, bool skipped, Callback<> done = {}, Failure failed = {});
void UpdateCountersAndTimers(Callback<Requests::PlayerUpdateCountersAndTimersResponse&> done, Failure failed);
void CacheCleared(Callback<> done = {}, Failure failed = {});  // tells that a clean-up which the server asked for is done

}  // namespace PlayerUtils
