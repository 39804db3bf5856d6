#pragma once

#include <functional>
#include <string>

#include "game/core/Callback.h"
#include "rules/TaskType.h"

namespace Net::AuthResponse {
struct Consum;
}

// What the player's account can ask of the server. Only the advert theatre's reward and the confirmed clean-up change anything
// here; of the rest the callers apply the replies.
namespace PlayerUtils {

void NullMe(Reply done = {}, Failure failed = {});  // deletes the account
void ChangeID(const std::string& newUid, Reply done, Failure failed);
void LevelUp(Reply done = {}, Failure failed = {});
bool IsLevelingUp();  // asked, and not answered yet: the server may have finished all production already
void CompleteTutorialStep(const std::string& id, bool skipped, Reply done = {}, Failure failed = {});
void UpdateCountersAndTimers(Reply done, Failure failed);
// `advertsADay` is what the theatre allows; two more are forgiven.
void AdvTheaterReward(std::int64_t advertsADay, bool completed, Reply done = {}, Failure failed = {});
void CacheCleared(Reply done = {}, Failure failed = {});  // tells that a clean-up which the server asked for is done

// The theatre's window hangs itself in here to show a reward.
inline std::function<void(const Net::AuthResponse::Consum&)> ShowAdvTheaterReward;

}  // namespace PlayerUtils
