#include "rules/Messages.h"

#include <algorithm>

#include "records/Social.h"
#include "records/requests/Social.h"
#include "records/static/Farm.h"
#include "rules/Inventory.h"
#include "server/Chat.h"
#include "server/Friendships.h"
#include "server/Letters.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

using namespace ErrorConsts;
using namespace ProjectUtils;

RefusalOr<SharedList<Net::ChatMessage::ChatMessage>> GetMessages(Call& call, const Requests::MessagesGetMessages& request) {
    return Chat::NewerThan(call.world, call.farm.player.ShortUid, request.Mid.value_or(0));
}

// Asks all friends for a product, or shows them a sticker.
RefusalOr<Requests::SendMessageResponse> SendMessage(Call& call, const Requests::MessagesSendMessage& request) {
    constexpr std::size_t kLongest = 32;
    const std::string sticker = request.Sticker.value_or("");
    const bool isName =
        !sticker.empty() && sticker.size() <= kLongest && std::all_of(sticker.begin(), sticker.end(), [](char letter) {
            return letter == '_' || (letter >= 'a' && letter <= 'z') || (letter >= '0' && letter <= '9');
        });
    if (!request.Consum && !isName) return REFUSED;
    if (Friendships::Count(call.world, call.farm.player.ShortUid) == 0)
        return Messages::MISSING_OR_EXPIRED;  // the last friend has left
    return Perform(call, request, [&] {
        Net::ChatMessage::Message message;
        if (request.Consum)
            message.Consum = {request.Consum->Type, request.Consum->Amount, 0};
        else
            message.Sticker =
                sticker == MessageUtils::kSeasonGift ? "sticker_17" : sticker;  // in older games this name stands for the hen
        const std::int64_t me = call.farm.player.ShortUid, id = Chat::Send(call.world, me, message);
        return Requests::SendMessageResponse{id, Chat::NewerThan(call.world, me, request.Mid.value_or(0))};
    });
}

// Gives one unit of a product to a friend who has asked for it.
RefusalOr<Requests::ShareResponse> Share(Call& call, const Requests::MessagesShare& request) {
    const std::int64_t me = call.farm.player.ShortUid;
    const auto message = Chat::Find(call.world, request.Mid);
    if (!message) return Messages::MISSING_OR_EXPIRED;
    if (message->ShortUid == me) return Messages::OWN_REQUEST_NOT_ALLOWED;
    if (!message->Message.Consum) return Messages::IS_NOT_REQUEST;
    if (!Friendships::Are(call.world, me, message->ShortUid)) return Messages::MISSING_OR_EXPIRED;
    const Requests::MessagesShare asked{request.Mid, message->Message.Consum->Type};
    if (Refusal refusal = asked.May(call.farm)) return refusal;
    if (!IsEnough(call.farm, asked.Price(call.farm)[0])) return NOT_ENOUGH;
    const auto remaining = Chat::GiveOne(call.world, *message, call.farm.player);
    if (!remaining) return Messages::MISSING_OR_EXPIRED;
    return Perform(call, asked, [&] { return Requests::ShareResponse{*remaining}; });
}

RefusalOr<SharedList<Net::AuthResponse::GiftMail>> GetGiftMails(Call& call, const Requests::MessagesGetGiftMails&) {
    Letters::MarkTold(call.world, call.farm);
    return Letters::Of(call.world, call.farm.player);
}

Refusal GetGiftFromMail(Call& call, const Requests::MessagesGetGiftFromMail& request) {
    const auto letter = Letters::Take(call.world, call.farm.player, request.GiftMailId);
    if (!letter) return Messages::MAIL_NOT_EXIST;
    return Perform(call, Requests::MessagesGetGiftFromMail{request.GiftMailId, MessageUtils::GetGoods(*letter)});
}

constexpr Handler kHandlers[] = {
    On<GetMessages, Access::Reads>, On<SendMessage>, On<Share>, On<GetGiftMails>, On<GetGiftFromMail>,
};

}  // namespace

std::span<const Handler> MessageHandlers() { return kHandlers; }

}  // namespace Server
