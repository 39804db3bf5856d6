#include "rules/Messages.h"

#include <algorithm>

#include "records/Replies.h"
#include "records/requests/Social.h"
#include "records/static/Farm.h"
#include "rules/Inventory.h"
#include "rules/Rewards.h"
#include "rules/Tasks.h"
#include "server/Chat.h"
#include "server/Friendships.h"
#include "server/Letters.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

using namespace ErrorConsts;
using namespace ProjectUtils;
using Net::AuthResponse::Consum;

Refusal GetMessages(Call& call, const Requests::MessagesGetMessages& request) {
    call.Reply(Chat::NewerThan(call.world, call.farm.player.ShortUid, request.Mid.value_or(0)));
    return {};
}

// Asks all friends for a product, or shows them a sticker.
Refusal SendMessage(Call& call, const Requests::MessagesSendMessage& request) {
    OwnFarm& farm = call.farm;
    if (!MessageUtils::MayChat(farm)) return REFUSED;
    Net::ChatMessage::Message message;
    if (request.Consum) {
        const auto* product = farm.config.FindProduct(request.Consum->Type);
        const std::int64_t amount = request.Consum->Amount;
        if (!product || !MessageUtils::MayBeRequested(farm, *product)) return REFUSED;
        if (amount < 1 || amount > MessageUtils::GetRequestAmount(farm, *product)) return REFUSED;
        if (MessageUtils::IsRequestFree(farm)) {
            MessageUtils::StartRequestInterval(farm, farm.now);
        } else {
            const std::vector<Consum> price{MessageUtils::GetRequestPrice(farm, request.UseTicket)};
            if (!Take(farm, price)) return NOT_ENOUGH;
            TaskUtils::RemoveConsum(farm, price);
        }
        message.Consum = {product->Id, amount, 0};
    } else {
        constexpr std::size_t kLongest = 32;
        const std::string& sticker = request.Sticker;
        const bool isName =
            !sticker.empty() && sticker.size() <= kLongest && std::all_of(sticker.begin(), sticker.end(), [](char letter) {
                return letter == '_' || (letter >= 'a' && letter <= 'z') || (letter >= '0' && letter <= '9');
            });
        if (!isName) return REFUSED;
        if (!MessageUtils::MaySendSticker(ABitLater(farm))) return Messages::INTERVAL_FAILED;
        MessageUtils::StartStickerInterval(farm, farm.now);
        message.Sticker = sticker;
    }
    const std::int64_t me = farm.player.ShortUid, id = Chat::Send(call.world, me, message);
    call.Reply(Requests::SendMessageResponse{id, Chat::NewerThan(call.world, me, request.Mid.value_or(id - 1))});
    return {};
}

// One unit for a friend who has asked for it.
Refusal Share(Call& call, const Requests::MessagesShare& request) {
    OwnFarm& farm = call.farm;
    const std::int64_t me = farm.player.ShortUid;
    const auto message = Chat::Find(call.world, request.Mid);
    if (!message) return Messages::MISSING_OR_EXPIRED;
    if (message->ShortUid == me) return Messages::OWN_REQUEST_NOT_ALLOWED;
    if (!message->Message.Consum) return Messages::IS_NOT_REQUEST;
    if (!Friendships::Are(call.world, me, message->ShortUid)) return Messages::MISSING_OR_EXPIRED;
    const std::vector<Consum> unit{{message->Message.Consum->Type, 1}};
    if (!IsEnough(farm, unit[0])) return NOT_ENOUGH;
    const auto remaining = Chat::GiveOne(call.world, *message, farm.player);
    if (!remaining) return Messages::MISSING_OR_EXPIRED;
    Take(farm, unit);
    TaskUtils::RemoveConsum(farm, unit);
    if (const auto* product = farm.config.FindProduct(unit[0].Type)) {
        const std::vector<Consum> points{MessageUtils::GetSharePoints(*product)};
        Give(farm, points);
        TaskUtils::AddConsum(farm, points);
    }
    call.Reply(Requests::ShareResponse{*remaining});
    return {};
}

Refusal GetGiftMails(Call& call, const Requests::MessagesGetGiftMails&) {
    Letters::Told(call.world, call.farm);
    call.Reply(Letters::Of(call.world, call.farm.player.ShortUid));
    return {};
}

Refusal GetGiftFromMail(Call& call, const Requests::MessagesGetGiftFromMail& request) {
    OwnFarm& farm = call.farm;
    const auto letter = Letters::Take(call.world, farm.player.ShortUid, request.GiftMailId);
    if (!letter) return Messages::MAIL_NOT_EXIST;
    const auto goods = MessageUtils::GetGoods(*letter);
    Give(farm, goods);
    TaskUtils::AddConsum(farm, goods);
    return {};
}

constexpr Handler kHandlers[] = {
    On<GetMessages, Access::Reads>, On<SendMessage>, On<Share>, On<GetGiftMails>, On<GetGiftFromMail>,
};

}  // namespace

std::span<const Handler> MessageHandlers() { return kHandlers; }

}  // namespace Server
