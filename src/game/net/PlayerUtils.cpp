#include "game/net/PlayerUtils.h"

#include "game/core/ErrorWindows.h"
#include "game/core/FlagOfThisRun.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/net/Operation.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Replies.h"
#include "records/requests/Player.h"

namespace PlayerUtils {

namespace {

using ProjectUtils::CallbackCheck;

FlagOfThisRun isDeleting;  // the deletion of the account has no reply yet

Global& The() { return *Global::Instance(); }

}  // namespace

void NullMe(Callback<> done, Failure failed) {
    if (CallbackCheck(isDeleting, ErrorConsts::ALREADY_WAITING, failed)) return;
    if (CallbackCheck(The().IsFriendFarm, ErrorConsts::ON_FRIEND_FARM, failed)) return;
    isDeleting = true;
    SendOperation(
        Requests::PlayerNullMe{},
        [done = std::move(done)] {
            isDeleting = false;
            done();
        },
        [failed = std::move(failed)](const OpError* error) {
            isDeleting = false;
            if (error->Code == ErrorConsts::Player::DELETION_REFUSED && ErrorWindows::Error)
                ErrorWindows::Error([] { return LocalizeManager::Get("accountDeleteConfirm.error"); });
            failed(error);
        });
}

void ChangeID(const std::string& newUid, Callback<> done, Failure failed) {
    SendOperation(Requests::PlayerChangeID{newUid}, std::move(done), std::move(failed));
}

void CompleteTutorialStep(const std::string& id, bool skipped, Callback<> done, Failure failed) {
    SendOperation(Requests::PlayerStep{id, skipped}, std::move(done), std::move(failed));
}
void UpdateCountersAndTimers(Callback<Requests::PlayerUpdateCountersAndTimersResponse&> done, Failure failed) {
    SendOperation(Requests::PlayerUpdateCountersAndTimers{}, std::move(done), std::move(failed));
}

void CacheCleared(Callback<> done, Failure failed) {
    if (CallbackCheck(The().IsFriendFarm, ErrorConsts::ON_FRIEND_FARM, failed)) return;
    const auto player = The().MyProfile;
    if (CallbackCheck(!player || !(player->Service.ClearPlayerData || player->Service.ClearStaticData), "No cleaning required",
                      failed))
        return;
    SendOperation(
        Requests::PlayerCacheCleared{},
        [player, done = std::move(done)] {
            player->Service.ClearPlayerData = player->Service.ClearStaticData = false;
            done();
        },
        std::move(failed));
}

}  // namespace PlayerUtils
