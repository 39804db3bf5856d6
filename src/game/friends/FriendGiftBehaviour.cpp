#include "game/friends/FriendGiftBehaviour.h"

#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Vibration.h"
#include "game/core/events/SocialEvents.h"
#include "game/friends/FriendUtils.h"
#include "game/map/Act.h"
#include "game/map/Building.h"
#include "game/production/SlotUtils.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/requests/Social.h"

void FriendGiftBehaviour::Activate() {
    const std::int64_t owner = FarmOnScreen().player.ShortUid;
    const auto giver = FriendUtils::TryGetFriendDataByShortUid(owner);
    if (!Session::OnFriendFarm() || Building.IsRemoveNow || !giver || !giver->Gift) return;
    Act(Requests::FriendsGetGift{owner},
        {.From = SlotUtils::GetCenter(Building), .Leaves = Building, .Sent = [] { Vibration::VibrateShort(); }},
        [owner](const Outcome* outcome, const auto& asked) {
            if (asked.Error.Code == ErrorConsts::Player::NO_PLAYER_WITH_SEQ) FriendUtils::TellHasMovedAway(owner);
            if (outcome) EventManager::TriggerEvent(E_GetFriendGiftOnMap{});
        });
}
