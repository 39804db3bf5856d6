#include "game/friends/MessageUtils.h"

#include <algorithm>

#include "base/Lookup.h"
#include "engine/draw/Screen.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/FlagOfThisRun.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ProgressEvents.h"
#include "game/core/events/SocialEvents.h"
#include "game/friends/DialogGiftMail.h"
#include "game/map/Act.h"
#include "game/net/Operation.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Social.h"
#include "records/requests/Social.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Seasons.h"

namespace MessageUtils {

namespace {

using ProjectUtils::CallbackCheck;

FlagOfThisRun isWaiting;
std::vector<std::string> postponedGiftMailIds;  // letters shown in this round, which ends when all letters have been shown

Global& The() { return *Global::Instance(); }
Failure Plain(const Callback<>& failed) {
    return [failed] { failed(); };
}

std::int64_t LastSeen() {
    const auto* data = DataStoreManager::Instance().Data();
    return data ? data->LastChatMessageIdValue : 0;
}

bool TryAddMessage(const Message& message) {
    if (!message) return false;
    if (const Message held = FindById(ChatMessages, message->Id)) return *held = *message, false;
    const auto newer = std::ranges::find_if(ChatMessages, [&](const Message& one) { return one->Id > message->Id; });
    ChatMessages.insert(newer, message);
    if (!The().FriendsListIsOpen && message->Id > LastSeen() && message->ShortUid != MyFarm().player.ShortUid)
        NewChatMessages.push_back(message);
    return true;
}

}  // namespace

bool IsChatAvailable() {
    const Farm farm = MyFarm();
    return !The().IsFriendFarm && MayChat(farm) && !farm.player.Friends->List.empty();
}

// ---- what is held

bool IsShown(const Message& message) {
    const Farm farm = MyFarm();
    const bool isMine = message->ShortUid == farm.player.ShortUid;
    if (message->Expire <= farm.now || (!isMine && !farm.player.Friends->List.contains(message->ShortUid))) return false;
    const auto& asked = message->Message.Consum;
    const auto* product = asked ? farm.config.FindProduct(asked->Type) : nullptr;
    return !asked || (asked->SharedAmount < asked->Amount && (!product || product->NeedLevel <= farm.player.Level));
}

bool IsNewMessage() { return MayChat(MyFarm()) && std::ranges::any_of(NewChatMessages, IsShown); }

std::optional<std::int64_t> GetLastMessageId() {
    std::optional<std::int64_t> last;
    for (const Message& one : ChatMessages) last = std::max(last.value_or(one->Id), one->Id);
    return last;
}

void AddMessage(const Message& message) { AddMessages({message}); }
void AddMessages(const std::vector<Message>& messages) {
    bool any = false;
    for (const Message& message : messages) any |= TryAddMessage(message);
    if (any) EventManager::TriggerEvent(E_ReciveNewChatMessage{});
}

namespace {
template <class F>
void Remove(F which) {
    for (auto* list : {&ChatMessages, &NewChatMessages}) std::erase_if(*list, which);
}
}  // namespace

void RemoveMessage(std::int64_t id) {
    Remove([id](const Message& one) { return one->Id == id; });
}
void RemoveMessagesOf(std::int64_t shortUid) {
    Remove([shortUid](const Message& one) { return one->ShortUid == shortUid; });
}
void ClearAllMessages() {
    ChatMessages.clear();
    NewChatMessages.clear();
}

void SeeAllMessages() {
    NewChatMessages.clear();
    auto* data = DataStoreManager::Instance().Data();
    // Saves the id whenever it differs, not only when it is greater: another server, or one restored from a backup, counts from
    // lower ids.
    const auto last = GetLastMessageId();
    if (!data || !last || *last == data->LastChatMessageIdValue) return;
    data->LastChatMessageIdValue = *last;
    DataStoreManager::Instance().DataSave();
}

// ---- talking

void GetMessages(std::optional<std::int64_t> lastMid, Callback<> callbackEnd, Callback<> callbackFailEnd) {
    if (CallbackCheck(The().IsNeedReset, ErrorConsts::RESET_PENDING, Plain(callbackFailEnd))) return;
    if (CallbackCheck(isWaiting, ErrorConsts::ALREADY_WAITING, Plain(callbackFailEnd))) return;
    isWaiting = true;
    SendOperation(
        Requests::MessagesGetMessages{MyFarm().player.ShortUid, lastMid},
        [=](const std::vector<Message>& messages) {
            isWaiting = false;
            // Without `lastMid` the answer has all messages that exist.
            if (!lastMid) Remove([&](const Message& held) { return !FindById(messages, held->Id); });
            AddMessages(messages);
            callbackEnd();
        },
        [=] {
            isWaiting = false;
            callbackFailEnd();
        });
}

void SendMessage(const std::optional<Consum>& product, bool useTicket, const std::optional<std::string>& sticker, Vec3 position,
                 Callback<> callbackEnd, Callback<> callbackFailEnd) {
    if (!IsChatAvailable()) return callbackFailEnd();
    const auto ended = [=](const Outcome* outcome, const auto& asked) {
        if (!outcome) return callbackFailEnd();
        AddMessages(asked.Reply.Messages);
        EventManager::TriggerEvent(E_FriendsUpdate{});
        callbackEnd();
    };
    const Requests::MessagesSendMessage request{product, sticker, GetLastMessageId(), useTicket};
    if (!Act(request, {.From = position, .IsUI = true}, ended)) callbackFailEnd();
}

void Share(const Message& message, Vec3 position, Callback<> callbackEnd, Failure callbackFailEnd) {
    if (CallbackCheck(!message || !message->Message.Consum, "message", callbackFailEnd)) return;
    const auto ended = [=](const Outcome* outcome, const auto& asked) {
        if (!outcome) return callbackFailEnd(&asked.Error);
        auto& wanted = *message->Message.Consum;
        wanted.SharedAmount = wanted.Amount - asked.Reply.RemainingAmount;
        ProjectUtils::AddConsum(outcome->Gained);  // the points for sharing; no counter shows them, so they don't fly to one
        callbackEnd();
    };
    const Requests::MessagesShare request{message->Id, message->Message.Consum->Type};
    if (!Act(request, {.From = position, .IsUI = true, .Shown = true}, ended)) callbackFailEnd(nullptr);
}

// ---- letters

void GetGiftMails(Callback<> callbackEnd, Callback<> callbackFailEnd) {
    if (CallbackCheck(The().IsNeedReset, ErrorConsts::RESET_PENDING, Plain(callbackFailEnd))) return;
    if (CallbackCheck(The().IsFriendFarm, ErrorConsts::ON_FRIEND_FARM, Plain(callbackFailEnd))) return;
    SendOperation(
        Requests::MessagesGetGiftMails{},
        [=](const std::vector<Letter>& letters) {
            OwnFarm farm = MyFarm();
            auto& held = farm.player.GiftMails;
            for (const Letter& letter : letters) {
                if (std::ranges::any_of(held, [&](const Letter& one) { return one->Id == letter->Id; })) continue;
                held.push_back(letter);
                if (GetState(*letter) != EGiftMailState::SEASON_PASS_GIFT) continue;
                // The season pass counts before the letter is opened. Otherwise the player could pay for a second one.
                TakeSeasonPass(farm, letter->GiftMailRewards.front().SeasonId);
                EventManager::TriggerEvent(E_SeasonPassBuy{std::string(SeasonUtils::BANK_DATA_SEASON_PASS)});
            }
            EventManager::TriggerEvent(E_FriendsGetGiftMails{});
            callbackEnd();
        },
        Plain(callbackFailEnd));
}

void GetGiftFromMail(const Letter& giftMail, Callback<> callbackEnd, Callback<> callbackFailEnd) {
    const Vec3 middle{float(Screen::Width()) / 2, float(Screen::Height()) / 2, 0};
    const auto ended = [=](const Outcome* outcome) {
        EventManager::TriggerEvent(E_FriendsGetGiftFromMail{giftMail, outcome != nullptr});
        // A letter with a Mid brings what friends have given for the player's request in the chat. Loads that request again, as
        // only the server knows how much of it is still open.
        if (const std::int64_t request = giftMail->Mid; outcome && request > 0)
            GetMessages(request - 1, [request] { EventManager::TriggerEvent(E_FriendsShare{request}); });
        outcome ? callbackEnd() : callbackFailEnd();
    };
    if (!Act(Requests::MessagesGetGiftFromMail{giftMail->Id, GetGoods(*giftMail)}, {.From = middle, .IsUI = true}, ended))
        ended(nullptr);
}

void ShowNextMail(const Letter& shown) {
    const auto letters = MyFarm().player.GiftMails;
    // The last round may have stopped early, for instance to place a decoration.
    if (!shown) postponedGiftMailIds.clear();
    if (shown && !Contains(postponedGiftMailIds, shown->Id)) postponedGiftMailIds.push_back(shown->Id);
    for (const Letter& letter : letters) {
        if (Contains(postponedGiftMailIds, letter->Id)) continue;
        if (ShowGiftMail(letter)) return;
        DebugX::LogWarning("Letter " + letter->Id + " has nothing that can be shown");
        postponedGiftMailIds.push_back(letter->Id);
    }
    postponedGiftMailIds.clear();
}

}  // namespace MessageUtils
