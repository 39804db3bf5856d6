#include "rules/Friends.h"

#include "records/Player.h"
#include "records/Social.h"
#include "records/requests/Social.h"
#include "records/static/Orders.h"
#include "rules/Action.h"
#include "rules/Constants.h"
#include "rules/Rewards.h"

// What friends do for each other, as far as it concerns the own farm. Who is whose friend is the server's business.
namespace Requests {

using namespace ProjectUtils;

// ---- a present that stood on a friend's farm

Consums FriendsGetGift::Draw(const Farm& farm, Dice& dice) const {
    const auto* set = FindGift(farm, "friend_gift");
    const auto gift = set ? ProjectUtils::Draw(farm, dice, set->Gifts) : std::nullopt;
    return gift ? Consums{*gift} : Consums();
}
Outcome FriendsGetGift::Do(OwnFarm& farm, const Consums& gifts) const {
    const auto& friends = farm.player.Friends->List;
    if (const auto giver = friends.find(Seq); giver != friends.end()) giver->second->Gift = false;
    IncPlayerDrops(farm.player, gifts);
    return {.Gained = gifts, .Steps = {{TaskType::GIFT_GET_FRIENDS}}};
}

}  // namespace Requests
