#include "game/friends/FriendGiftBehaviour.h"

#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Vibration.h"
#include "game/core/events/SocialEvents.h"
#include "game/friends/FriendUtils.h"
#include "game/map/Building.h"
#include "game/map/BuildingUtils.h"
#include "game/map/Replacement.h"
#include "game/services/Resources.h"
#include "records/Player.h"
#include "rules/Constants.h"

void FriendGiftBehaviour::Activate() {
    if (!Global::Instance()->IsFriendFarm || Building.IsRemoveNow) return;
    Building.IsRemoveNow = true;
    Vibration::VibrateShort();
    const auto taken = [this](const std::string& reply) {
        const ProjectUtils::Consums gifts = ConsumeUtils::GetConsumList(reply);
        ProjectUtils::IncPlayerDrops(MyFarm().player, gifts);
        ReportGained(ActionGroup::gift_map, ActionName::gift_map, gifts, {.Building = Building});
        CompleteRemoval(Building, {.Rewards = gifts, .Task = TaskType::GIFT_GET_FRIENDS});
        EventManager::TriggerEvent(E_GetFriendGiftOnMap{});
    };
    FriendUtils::GetGift(FarmOnScreen().player.ShortUid, Alive(this, taken),
                         Alive(this, [this] { Building.IsRemoveNow = false; }));
}
