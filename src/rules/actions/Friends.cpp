#include "rules/Friends.h"

#include "records/Errors.h"
#include "records/Player.h"
#include "records/Social.h"
#include "records/requests/Buildings.h"
#include "records/requests/Greenhouse.h"
#include "records/requests/Social.h"
#include "records/static/Farm.h"
#include "records/static/Orders.h"
#include "records/static/Static.h"
#include "rules/Action.h"
#include "rules/Constants.h"
#include "rules/Messages.h"
#include "rules/Rewards.h"

// Actions between friends, as far as they change the player's own farm. The server's handlers check friendships and change the
// friend's farm.
namespace Requests {

using namespace MessageUtils;
using namespace ProjectUtils;

namespace {

Consums DrawGift(const Farm& farm, Dice& dice, std::string_view id) {
    const auto gift = Rewards::DrawGift(farm, dice, id);
    return gift ? Consums{*gift} : Consums();
}

}  // namespace

// ---- taking a present on a friend's farm

Consums FriendsGetGift::Draw(const Farm& farm, Dice& dice) const { return DrawGift(farm, dice, "friend_gift"); }
Outcome FriendsGetGift::Do(OwnFarm& farm, const Consums& gifts) const {
    const auto& friends = farm.player.Friends->List;
    if (const auto giver = friends.find(Seq); giver != friends.end()) giver->second->Gift = false;
    IncPlayerDrops(farm.player, gifts);
    return {.Gained = gifts, .Steps = {{TaskType::GIFT_GET_FRIENDS}}};
}

// ---- giving a decoration to a friend; the server sends it by mail

Refusal BuildBuyForFriend::May(const Farm& farm) const { return FriendUtils::MayVisit(farm) ? Refusal() : ErrorConsts::REFUSED; }
Consums BuildBuyForFriend::Price(const Farm&) const { return {Cost}; }
Outcome BuildBuyForFriend::Do(OwnFarm&) const { return {}; }

// ---- helping in a friend's greenhouse

Refusal GreenhouseHelpToFriend::May(const Farm& farm) const {
    return FriendUtils::MayVisit(farm) ? Refusal() : ErrorConsts::REFUSED;
}
Consums GreenhouseHelpToFriend::Draw(const Farm& farm, Dice& dice) const { return DrawGift(farm, dice, "greenhouse_help"); }
Outcome GreenhouseHelpToFriend::Do(OwnFarm&, const Consums& thanks) const { return {.Gained = thanks}; }

// ---- asking friends for a product, or sending a sticker

Refusal MessagesSendMessage::May(const Farm& farm) const {
    if (!MayChat(farm)) return ErrorConsts::REFUSED;
    if (!Consum) return MaySendSticker(farm) ? Refusal() : ErrorConsts::Messages::INTERVAL_FAILED;
    const auto* product = farm.config.FindProduct(Consum->Type);
    const bool allowed =
        product && MayBeRequested(farm, *product) && Consum->Amount >= 1 && Consum->Amount <= GetRequestAmount(farm, *product);
    return allowed ? Refusal() : ErrorConsts::REFUSED;
}
Consums MessagesSendMessage::Price(const Farm& farm) const {
    return Consum && !IsRequestFree(farm) ? Consums{GetRequestPrice(farm, UseTicket)} : Consums();
}
Outcome MessagesSendMessage::Do(OwnFarm& farm, const Reply&) const {
    if (!Consum)
        StartStickerInterval(farm);
    else if (IsRequestFree(farm))
        StartRequestInterval(farm);
    return {};
}

// ---- giving one unit to a friend who has asked for it

Refusal MessagesShare::May(const Farm& farm) const { return MayChat(farm) ? Refusal() : ErrorConsts::REFUSED; }
Consums MessagesShare::Price(const Farm&) const { return {{Type, 1}}; }
Outcome MessagesShare::Do(OwnFarm& farm, const Reply&) const {
    const auto* product = farm.config.FindProduct(Type);
    return {.Gained = product ? Consums{GetSharePoints(*product)} : Consums()};
}

// ---- taking the goods from a mail

Outcome MessagesGetGiftFromMail::Do(OwnFarm& farm) const {
    std::erase_if(farm.player.GiftMails, [&](const auto& letter) { return letter->Id == GiftMailId; });
    return {.Gained = Goods};
}

}  // namespace Requests
