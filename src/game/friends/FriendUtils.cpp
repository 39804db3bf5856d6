#include "game/friends/FriendUtils.h"

#include "engine/World.h"
#include "game/core/ErrorWindows.h"
#include "game/core/EventManager.h"
#include "game/core/FlagOfThisRun.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/SocialEvents.h"
#include "game/friends/MessageUtils.h"
#include "game/map/Act.h"
#include "game/net/Operation.h"
#include "game/ui/CommonDialogs.h"
#include "game/ui/DialogSystem.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Social.h"
#include "records/requests/Buildings.h"
#include "records/requests/Social.h"
#include "records/static/Farm.h"

namespace FriendUtils {

namespace {

using namespace ErrorConsts;

FlagOfThisRun isWaiting;

Net::AuthResponse::Friends& Lists() { return *MyFarm().player.Friends; }
bool MustReset() { return Session::NeedsReset(); }

// Returns `refused`. If it is true, `failed` has been called.
bool Refused(bool refused, ProjectUtils::Why why, const Callback<>& failed) {
    return ProjectUtils::CallbackCheck(refused, why, [failed] { failed(); });
}

void Inform(std::string_view key) {
    if (auto* dialog = DialogSystem::Get<DialogInfo>()) dialog->Activate(key, "confirm.ok");
}

// Like Refused, for everything that speaks against a friend request. Tells the player the reason if they can do something about
// it.
bool RefusesToAsk(std::int64_t shortUid, const Callback<>& failed) {
    const OwnFarm farm = MyFarm();
    auto& lists = Lists();
    if (Refused(MustReset(), RESET_PENDING, failed) || Refused(isWaiting, ALREADY_WAITING, failed)) return true;
    if (Refused(!MayAskAnother(farm), "requests of today", failed)) {
        if (ErrorWindows::Error) ErrorWindows::Error([] { return LocalizeManager::Get("friend.requestLimitExceeded"); });
        return true;
    }
    if (Refused(shortUid == farm.player.ShortUid, Friends::PLAYER_ADD_REQUEST_SELF, failed) ||
        Refused(lists.Outgoing.contains(shortUid), Friends::PLAYER_ADD_REQUEST_ALREADY_SEND, failed) ||
        Refused(lists.List.contains(shortUid), Friends::PLAYER_ALREADY_IN_FRIENDS, failed))
        return true;
    const auto asked = lists.Incoming.find(shortUid);
    const bool lapsed = asked != lists.Incoming.end() && asked->second->Expire < GameClock::NowAtHome();
    if (Refused(lapsed, Friends::PLAYER_INCOMING_EXPIRE, failed)) return lists.Incoming.erase(shortUid), true;
    if (Refused(IsFriendsLimitReached(), "FriendsLimit", failed)) return Inform("friends.limit"), true;
    return false;
}

// Tells the player why a friend request has failed.
void Explain(std::int32_t code, std::int64_t shortUid) {
    switch (code) {
        case Friends::OTHER_FRIENDS_LIMIT: Inform("friends.otherLimit"); break;
        case Friends::SELF_FRIENDS_LIMIT: return Inform("friends.limit");
        case ErrorConsts::Player::NO_PLAYER_WITH_SEQ: return TellHasMovedAway(shortUid);
        case Friends::PLAYER_INCOMING_EXPIRE: Inform("friends.requestExpire"); break;
        default: return;
    }
    Lists().Incoming.erase(shortUid);
}

}  // namespace

std::int64_t FriendsLimit() { return ProjectUtils::GetConstLong("friendsLimit"); }
bool IsFriendsLimitReached() { return std::int64_t(Lists().List.size()) >= FriendsLimit(); }

std::shared_ptr<Friend> TryGetFriendDataByShortUid(std::int64_t seq) {
    const auto found = Lists().List.find(seq);
    return found == Lists().List.end() ? nullptr : found->second;
}

void GetFriends(Callback<> callbackEnd, Callback<> callbackFailEnd) {
    if (Refused(MustReset(), RESET_PENDING, callbackFailEnd)) return;
    const auto told = [callbackEnd] {
        EventManager::TriggerEvent(E_FriendsUpdate{});
        callbackEnd();
    };
    if (Session::OnFriendFarm()) return told();  // during a visit the lists aren't loaded
    SendOperation(
        Requests::FriendsGetFriends{MyFarm().player.ShortUid},
        [told](Net::AuthResponse::Friends& lists) {
            Lists() = std::move(lists);
            told();
        },
        [callbackFailEnd] { callbackFailEnd(); });
}

void AddRequest(std::int64_t shortUid, Callback<bool> callbackEnd, Callback<> callbackFailEnd) {
    if (RefusesToAsk(shortUid, callbackFailEnd)) return;
    isWaiting = true;
    SendOperation(
        Requests::FriendsAddRequest{shortUid},
        [=](const Requests::FriendsAddRequestResponse& answer) {
            isWaiting = false;
            const auto entry = answer.Friend ? answer.Friend : std::make_shared<Friend>();
            if (answer.Friendship) {
                Lists().List.emplace(shortUid, entry);
                Lists().Incoming.erase(shortUid);
                MessageUtils::GetMessages();  // the new friend may already have written something
            } else {
                // Counted only now: a new day may have begun since the player asked, and it starts with all its requests.
                OwnFarm farm = MyFarm();
                ProjectUtils::IncPlayerCustomLong(farm, Custom::FriendsRequestCounter, -1);
                if (answer.Request) Lists().Outgoing.emplace(shortUid, entry);
            }
            EventManager::TriggerEvent(E_FriendsUpdate{});
            callbackEnd(answer.Friendship);
        },
        [=](const OpError* error) {
            isWaiting = false;
            Explain(error->Code, shortUid);
            callbackFailEnd();
        });
}

void RemoveRequest(std::int64_t shortUid, Callback<> callbackEnd, Callback<> callbackFailEnd) {
    if (Refused(MustReset(), RESET_PENDING, callbackFailEnd)) return;
    if (Refused(isWaiting, ALREADY_WAITING, callbackFailEnd)) return;
    if (Refused(!Lists().Incoming.contains(shortUid), "no such request", callbackFailEnd)) return;
    isWaiting = true;
    SendOperation(
        Requests::FriendsRemoveRequest{shortUid},
        [=] {
            isWaiting = false;
            Lists().Incoming.erase(shortUid);
            callbackEnd();
        },
        [=] {
            isWaiting = false;
            callbackFailEnd();
        });
}

void RemoveFriend(std::int64_t shortUid, Callback<> callbackEnd, Callback<> callbackFailEnd) {
    const auto held = TryGetFriendDataByShortUid(shortUid);
    if (Refused(isWaiting, "networkWait", callbackFailEnd)) return;
    if (Refused(!held, Friends::PLAYER_NOT_FRIEND, callbackFailEnd)) return;
    isWaiting = true;
    Lists().List.erase(shortUid);
    EventManager::TriggerEvent(E_FriendsUpdate{});
    const auto removed = [=] {
        isWaiting = false;
        EventManager::TriggerEvent(E_FriendsUpdate{});
        callbackEnd();
    };
    SendOperation(
        Requests::FriendsRemove{shortUid},
        [=] {
            RemoveUserFromFriends(shortUid);
            removed();
        },
        [=](const OpError* error) {
            // The other player had already ended the friendship.
            if (error->Code == Friends::PLAYER_NOT_FRIEND) return removed();
            isWaiting = false;
            Lists().List.emplace(shortUid, held);
            EventManager::TriggerEvent(E_FriendsUpdate{});
            callbackFailEnd();
        });
}

void RemoveUserFromFriends(std::int64_t shortUid) {
    for (auto* list : {&Lists().Active, &Lists().Incoming, &Lists().Outgoing, &Lists().List}) list->erase(shortUid);
    MessageUtils::RemoveMessagesOf(shortUid);
    EventManager::TriggerEvent(E_FriendsRemove{});
}

std::shared_ptr<Friend> NoteAccepted(std::int64_t shortUid) {
    if (auto asked = Lists().Outgoing.extract(shortUid)) Lists().List.insert(std::move(asked));
    GetFriends();  // at home this also loads whether the new friend has a gift
    MessageUtils::GetMessages();
    return TryGetFriendDataByShortUid(shortUid);
}

void GoHome() {
    Global::Instance()->IsGoToFriendFarm = false;
    Scenes::Load("Transit");
}

void TellHasMovedAway(std::int64_t shortUid) {
    RemoveUserFromFriends(shortUid);
    EventManager::TriggerEvent(E_FriendsUpdate{});
    const bool isHere = Session::OnFriendFarm() && FarmOnScreen().player.ShortUid == shortUid;
    if (auto* dialog = DialogSystem::Get<DialogInfo>())
        dialog->Activate("friends.noPlayer", "confirm.ok", isHere ? Callback<>(GoHome) : Callback<>());
}

void GetFriendInfo(std::int64_t shortUid, Callback<std::shared_ptr<Net::FriendInfo::FriendInfo>> callbackEnd,
                   Callback<> callbackFailEnd) {
    if (Refused(MustReset(), RESET_PENDING, callbackFailEnd)) return;
    SendOperation(Requests::FriendsGetFriendInfo{shortUid}, std::move(callbackEnd), [=] { callbackFailEnd(); });
}

void BuyForFriend(std::int64_t seq, const Net::Static::BuildData& buildData, Vec3 rewardPos, Callback<> callbackEnd,
                  Callback<> callbackFailEnd) {
    const Farm theirs = FarmOnScreen();
    if (Refused(seq <= 0, "seq<=0", callbackFailEnd)) return;
    const Refusal refusal = MayGiveBuilding(theirs, buildData);
    if (Refused(bool(refusal), refusal.Code, callbackFailEnd)) return;
    const Requests::BuildBuyForFriend request{seq, buildData.Id, GetGiftPrice(*GetGiftRow(theirs, buildData))};
    const auto ended = [=](const Outcome* outcome, const auto& asked) {
        if (asked.Error.Code == ErrorConsts::Player::NO_PLAYER_WITH_SEQ) TellHasMovedAway(seq);
        if (asked.Error.Code == Friends::OTHER_FRIENDS_LIMIT) Inform("friends.mailFull");
        outcome ? callbackEnd() : callbackFailEnd();
    };
    if (!Act(request, {.From = rewardPos, .IsUI = true}, ended)) callbackFailEnd();
}

}  // namespace FriendUtils
