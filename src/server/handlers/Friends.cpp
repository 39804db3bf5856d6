#include "rules/Friends.h"

#include <algorithm>

#include "records/Progress.h"
#include "records/Shop.h"
#include "records/Social.h"
#include "records/requests/Buildings.h"
#include "records/requests/Social.h"
#include "records/static/Farm.h"
#include "records/static/Orders.h"
#include "rules/Constants.h"
#include "rules/Days.h"
#include "rules/Inventory.h"
#include "rules/Rewards.h"
#include "server/Friendships.h"
#include "server/Greenhouses.h"
#include "server/Letters.h"
#include "server/Limits.h"
#include "server/Neighbours.h"
#include "server/Stalls.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

using namespace ErrorConsts;

RefusalOr<Net::AuthResponse::Friends> GetFriends(Call& call, const Requests::FriendsGetFriends&) {
    return Friendships::Lists(call.world, call.farm.player.ShortUid);
}

Answer<Requests::FriendsGetFriendInfo> GetFriendInfo(Call& call, const Requests::FriendsGetFriendInfo& request) {
    const auto entry = Friendships::EntryOf(call.world, call.farm.player.ShortUid, request.Seq);
    if (!entry) return nullptr;
    const bool isFriend = Friendships::Are(call.world, call.farm.player.ShortUid, request.Seq);
    const auto stall = isFriend ? Stalls::Of(call.world, call.farm, request.Seq) : Net::Markets::Markets();
    return std::make_shared<Net::FriendInfo::FriendInfo>(
        Net::FriendInfo::FriendInfo{entry->Level, entry->Name, stall.Market, stall.FriendsMarket});
}

// Which custom values visitors may see: whether the boat is away, and whether the golden tree was picked today. Older times
// would show since when the owner has been playing.
bool IsSeen(const std::pair<const std::string, RawJson>& custom, std::int64_t now) {
    const auto is = [&](const CustomKey& key) { return custom.first == key.Name(); };
    const bool isRecent = custom.second.AsNumber().value_or(0) >= double(now - kDay);
    return is(Custom::DeliveryId) || (isRecent && (is(Custom::DeliveryTimer) || is(Custom::GoldenTreeTimer)));
}

// A farm as others may see it: without letters, friends, offers, stored goods, the times at which the owner plays, and
// everything about payments.
Answer<Requests::FriendsGetFriendProfile> GetFriendProfile(Call& call, const Requests::FriendsGetFriendProfile& request) {
    const Account* owner = call.world.Find(request.Seq);
    if (!owner) return nullptr;
    const auto copy = std::make_shared<Net::AuthResponse::Player>(owner->Player);
    Net::AuthResponse::Player& shown = *copy;
    shown.Friends = {};
    shown.GiftMails.clear();
    shown.Market.clear();
    shown.FriendsMarket.clear();
    shown.NyMarket.clear();
    shown.Trades.clear();
    shown.Sales = {};
    shown.PiggyBank = {};
    shown.FBId.clear();
    shown.Country.clear();
    shown.IsDeveloper = shown.Paying = false;
    shown.Consums.clear();
    shown.Drops.clear();
    shown.AdvGifts.clear();
    shown.Buffs.clear();
    std::erase_if(shown.Oneoff, [](const std::string& entry) { return entry.starts_with("sale;"); });
    shown.DailyBonus = {};
    shown.DailyRating = {};
    shown.ChainTasks = {};
    std::erase_if(shown.Custom, [&](const auto& one) { return !IsSeen(one, call.world.clock.Now()); });
    shown.Service = {.AxelProducts = std::move(shown.Service.AxelProducts)};  // shown at the catalyst
    if (shown.Season) {
        shown.Season = std::make_shared<Net::AuthResponse::Season>(*shown.Season);
        // A pass that is still in the mail counts, too, so that nobody gives a second one.
        shown.Season->SeasonPass = Letters::HasSeasonPass(call.world, owner->Player, shown.Season->Id);
    }
    if (owner->Neighbour) Neighbours::Sow(shown, call.world.clock.Now());
    for (auto& greenhouse : shown.Vegetables->Greenhouses)
        greenhouse = owner->Neighbour ? Greenhouses::OfNeighbour(call.farm, *greenhouse)
                                      : Greenhouses::AsFound(call.farm, *greenhouse, owner->LastNow);
    return copy;
}

// Sends a friend request, or accepts the request of the other player. If the reply got lost, the same request gets the same
// reply again.
RefusalOr<Requests::FriendsAddRequestResponse> AddRequest(Call& call, const Requests::FriendsAddRequest& request) {
    World& world = call.world;
    OwnFarm& farm = call.farm;
    const std::int64_t me = farm.player.ShortUid, other = request.Seq, now = world.clock.Now();
    if (other == me) return Friends::PLAYER_ADD_REQUEST_SELF;
    const auto entry = Friendships::EntryOf(world, me, other);
    if (!entry) return Player::NO_PLAYER_WITH_SEQ;
    const bool hasAsked =
        !world.sql.Query("SELECT 1 FROM request WHERE seq = $1 AND sender = $2 AND until > $3", {me, other, now}).empty();
    Requests::FriendsAddRequestResponse reply;
    if (Friendships::Are(world, me, other)) {
        reply.Friendship = true;
    } else if (entry->Expire > now && !hasAsked) {
        reply.Request = true;
    } else {
        if (!FriendUtils::MayAskAnother(farm)) return REFUSED;
        const std::int64_t limit = ProjectUtils::GetConstLong(farm, "friendsLimit");
        if (Friendships::Count(world, me) >= limit) return Friends::SELF_FRIENDS_LIMIT;
        const bool isNeighbour = Neighbours::Is(world, other);  // neighbours have no limit
        if (!isNeighbour && Friendships::Count(world, other) >= limit) return Friends::OTHER_FRIENDS_LIMIT;
        if (hasAsked || isNeighbour) {
            Friendships::Begin(world, me, other);
            world.Push(other, "friendAdded", std::to_string(me));
            reply.Friendship = true;
        } else {
            Friendships::AddRequest(world, other, me);
            ProjectUtils::IncPlayerCustomLong(farm, Custom::FriendsRequestCounter, -1);
            world.Push(other, "incomingFriendRequest");
            reply.Request = true;
        }
    }
    reply.Friend = Friendships::EntryOf(world, me, other);
    return reply;
}

Refusal RemoveRequest(Call& call, const Requests::FriendsRemoveRequest& request) {
    call.world.sql.Do("DELETE FROM request WHERE seq = $1 AND sender = $2", {call.farm.player.ShortUid, request.Seq});
    return {};
}

Refusal RemoveFriend(Call& call, const Requests::FriendsRemove& request) {
    const std::int64_t me = call.farm.player.ShortUid;
    if (!Friendships::End(call.world, me, request.Seq)) return Friends::PLAYER_NOT_FRIEND;
    call.world.Push(request.Seq, "friendRemoved", std::to_string(me));
    return {};
}

// Takes the present that waits for the player on a friend's farm.
RefusalOr<Consums> GetGift(Call& call, const Requests::FriendsGetGift& request) {
    if (!call.world.Find(request.Seq)) return Player::NO_PLAYER_WITH_SEQ;
    if (!Friendships::TakePresent(call.world, call.farm.player.ShortUid, request.Seq)) return Friends::PLAYER_NOT_FRIEND;
    return Perform(call, request);
}

// Buys a decoration for a friend, and sends it by mail.
Refusal BuyForFriend(Call& call, const Requests::BuildBuyForFriend& request) {
    OwnFarm& farm = call.farm;
    const Account* other = request.ForSeq == farm.player.ShortUid ? nullptr : call.world.Find(request.ForSeq);
    if (!other) return Player::NO_PLAYER_WITH_SEQ;
    if (Letters::Count(call.world, request.ForSeq) >= kMostLetters) return Friends::OTHER_FRIENDS_LIMIT;
    const auto* kind = farm.config.FindBuild(request.Type);
    if (!kind) return Builds::NO_BUILDING_INFO;
    const Farm theirs{other->Player, farm.config, farm.now, farm.effects};
    if (Refusal refusal = FriendUtils::MayGiveBuilding(theirs, *kind)) return refusal;
    Requests::BuildBuyForFriend paid = request;
    paid.Cost = FriendUtils::GetGiftPrice(*FriendUtils::GetGiftRow(theirs, *kind));
    if (Refusal refusal = Perform(call, paid)) return refusal;
    Net::AuthResponse::GiftMail letter;
    letter.Type = "decorGift";
    letter.Time = call.world.clock.Now();
    letter.MessageKey = "giftMail.messages.gotDecor";
    letter.ExpirationTimer = Letters::Lasting(call.world);
    letter.GiftMailRewards = {Letters::From(farm.player, Consum{kind->Id, 1})};
    Letters::Send(call.world, request.ForSeq, letter);
    return {};
}

constexpr Handler kHandlers[] = {
    On<GetFriends, Access::Reads>,
    On<GetFriendInfo, Access::Reads>,
    On<GetFriendProfile, Access::Reads>,
    On<AddRequest>,
    On<RemoveRequest>,
    On<RemoveFriend>,
    On<GetGift>,
    On<BuyForFriend>,
};

}  // namespace

std::span<const Handler> FriendHandlers() { return kHandlers; }

}  // namespace Server
