#pragma once

#include "records/requests/Request.h"

namespace Net::AuthResponse {
struct Friend;
struct Friends;
struct GiftMail;
struct NyMarket;
struct Player;
}  // namespace Net::AuthResponse
namespace Net::ChatMessage {
struct ChatMessage;
}
namespace Net::FriendInfo {
struct FriendInfo;
}
namespace Net::FriendsBuyResponse {
struct FriendsBuyResponse;
}
namespace Net::Markets {
struct Markets;
}
namespace Net::Trade {
struct Trade;
}

namespace Net::FriendsGetProfileResponse {

struct FriendsGetProfileResponse {
    bool NotFound = false;

    friend void Describe(auto& f, FriendsGetProfileResponse& r) { f("notFound", r.NotFound); }
};

}  // namespace Net::FriendsGetProfileResponse

namespace Requests {

struct FriendsGetFriends {
    static constexpr Method kMethod{.Code = "friends.getFriends", .AtOnce = true};
    std::int64_t Seq = 0;

    using Reply = Net::AuthResponse::Friends;
    friend void Describe(auto& f, FriendsGetFriends& r) { f("seq", r.Seq); }
};

struct FriendsAddRequestResponse {
    bool Request = false;     // a new friend request was sent to the other player
    bool Friendship = false;  // the other player had already sent one, so they are friends now
    bool Notfound = false;
    std::shared_ptr<Net::AuthResponse::Friend> Friend;

    friend void Describe(auto& f, FriendsAddRequestResponse& r) {
        f("request", r.Request)("friendship", r.Friendship)("notfound", r.Notfound)("friend", r.Friend);
    }
};

struct FriendsAddRequest {
    static constexpr Method kMethod{.Code = "friends.addRequest", .AtOnce = true, .FromFriendFarm = true};
    std::int64_t Seq = 0;

    using Reply = FriendsAddRequestResponse;
    friend void Describe(auto& f, FriendsAddRequest& r) { f("seq", r.Seq); }
};

struct FriendsRemoveRequest {
    static constexpr Method kMethod{.Code = "friends.removeRequest", .AtOnce = true, .FromFriendFarm = true};
    std::int64_t Seq = 0;

    friend void Describe(auto& f, FriendsRemoveRequest& r) { f("seq", r.Seq); }
};

struct FriendsRemove {
    static constexpr Method kMethod{.Code = "friends.removeFriend"};
    std::int64_t Seq = 0;

    friend void Describe(auto& f, FriendsRemove& r) { f("seq", r.Seq); }
};

struct FriendsGetFriendInfo {
    static constexpr Method kMethod{.Code = "friends.getFriendInfo", .AtOnce = true};
    std::int64_t Seq = 0;

    using Reply = std::shared_ptr<Net::FriendInfo::FriendInfo>;  // null when there is no such player
    static constexpr auto kUnknown = &FriendsAddRequestResponse::Notfound;
    friend void Describe(auto& f, FriendsGetFriendInfo& r) { f("seq", r.Seq); }
};

struct FriendsGetFriendProfile {
    static constexpr Method kMethod{.Code = "friends.getFriendProfile", .AtOnce = true, .FromFriendFarm = true};
    std::int64_t Seq = 0;

    using Reply = std::shared_ptr<Net::AuthResponse::Player>;  // null when the player no longer exists
    static constexpr auto kUnknown = &Net::FriendsGetProfileResponse::FriendsGetProfileResponse::NotFound;
    friend void Describe(auto& f, FriendsGetFriendProfile& r) { f("seq", r.Seq); }
};

struct FriendsGetGift {
    static constexpr Method kMethod{.Code = "friends.getGift", .AtOnce = true, .FromFriendFarm = true};
    std::int64_t Seq = 0;  // the friend on whose farm the present is

    using Reply = Consums;
    Consums Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Consums& gifts) const;
    friend void Describe(auto& f, FriendsGetGift& r) { f("seq", r.Seq); }
};

struct MessagesGetMessages {
    static constexpr Method kMethod{.Code = "messages.getMessages", .AtOnce = true};
    std::int64_t Seq = 0;
    std::optional<std::int64_t> Mid;  // the newest message that the game already has

    using Reply = SharedList<Net::ChatMessage::ChatMessage>;
    friend void Describe(auto& f, MessagesGetMessages& r) { f("seq", r.Seq)("mid", r.Mid); }
};

struct SendMessageResponse {
    std::int64_t Mid = 0;
    SharedList<Net::ChatMessage::ChatMessage> Messages;

    friend void Describe(auto& f, SendMessageResponse& r) { f("mid", r.Mid)("messages", r.Messages); }
};

struct MessagesSendMessage {
    static constexpr Method kMethod{.Code = "messages.sendMessage", .AtOnce = true, .Alone = "message"};
    std::optional<Net::AuthResponse::Consum> Consum;
    std::optional<std::string> Sticker;
    std::optional<std::int64_t> Mid;  // the newest message that the game already has
    bool UseTicket = false;

    using Reply = SendMessageResponse;
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm, const Reply& answer) const;
    friend void Describe(auto& f, MessagesSendMessage& r) {
        f("consum", r.Consum)("sticker", r.Sticker)("mid", r.Mid)("useTicket", r.UseTicket);
    }
};

struct ShareResponse {
    std::int64_t RemainingAmount = 0;  // how much the friend still needs

    friend void Describe(auto& f, ShareResponse& r) { f("remainingAmount", r.RemainingAmount); }
};

struct MessagesShare {
    static constexpr Method kMethod{.Code = "messages.share", .AtOnce = true, .Alone = "message"};
    std::int64_t Mid = 0;
    std::string Type = {};  // not sent: the product that the message asks for

    using Reply = ShareResponse;
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm, const Reply& answer) const;
    friend void Describe(auto& f, MessagesShare& r) { f("mid", r.Mid); }
};

struct MessagesGetGiftMails {
    static constexpr Method kMethod{.Code = "messages.getGiftMails", .AtOnce = true};

    using Reply = SharedList<Net::AuthResponse::GiftMail>;
    friend void Describe(auto&, MessagesGetGiftMails&) {}
};

struct MessagesGetGiftFromMail {
    static constexpr Method kMethod{.Code = "messages.getGiftFromMail"};
    std::string GiftMailId;
    Consums Goods = {};  // not sent: the goods in the mail

    std::string Alone() const { return "letter " + GiftMailId; }
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, MessagesGetGiftFromMail& r) { f("giftMailId", r.GiftMailId); }
};

struct BotStoreBuyNyConsum {
    static constexpr Method kMethod{.Code = "botStore.buyNyConsum", .AtOnce = true, .Alone = "botStore"};
    std::int64_t Slot = 0;

    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, BotStoreBuyNyConsum& r) { f("slot", r.Slot); }
};

struct BotStoreRubyRefreshBotStore {
    static constexpr Method kMethod{.Code = "botStore.rubyRefreshBotStore", .AtOnce = true, .Alone = "botStore"};
    bool UseTicket = false;

    using Reply = SharedList<Net::AuthResponse::NyMarket>;
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& offers) const;
    friend void Describe(auto& f, BotStoreRubyRefreshBotStore& r) { f("useTicket", r.UseTicket); }
};

// The details of the error ALREADY_UPDATED: it is too early for new offers.
struct BotStoreTimerRefreshBotStoreResponse {
    std::int64_t Correction = 0;  // seconds until the next refresh

    friend void Describe(auto& f, BotStoreTimerRefreshBotStoreResponse& r) { f("correction", r.Correction); }
};

struct BotStoreTimerRefreshBotStore {
    static constexpr Method kMethod{.Code = "botStore.timerRefreshBotStore", .AtOnce = true, .Alone = "botStore"};

    using Reply = SharedList<Net::AuthResponse::NyMarket>;
    Refusal May(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& offers) const;
    friend void Describe(auto&, BotStoreTimerRefreshBotStore&) {}
};

struct TradesGetMarkets {
    static constexpr Method kMethod{.Code = "trades.getMarkets", .AtOnce = true, .FromFriendFarm = true};
    std::int64_t Seq = 0;

    using Reply = Net::Markets::Markets;
    friend void Describe(auto& f, TradesGetMarkets& r) { f("seq", r.Seq); }
};

struct TradesBuy {
    static constexpr Method kMethod{.Code = "trades.buy", .AtOnce = true, .FromFriendFarm = true};
    std::int64_t Sid = 0;
    std::string Uid;  // the seller of an offer on the radio
    bool Global = false;
    bool FriendsMarket = false;
    std::int64_t Seq = 0;                        // the seller of an offer at a stall
    Net::AuthResponse::Consum Goods, Cost = {};  // not sent: the goods and their price

    using Reply = Net::FriendsBuyResponse::FriendsBuyResponse;
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Refusal May(const Reply& reply) const;
    Outcome Do(OwnFarm& farm, const Reply& reply) const;
    friend void Describe(auto& f, TradesBuy& r) {
        f("sid", r.Sid)("uid", r.Uid)("global", r.Global)("friendsMarket", r.FriendsMarket)("seq", r.Seq);
    }
};

// Requests about the same place at the player's stall wait for each other.
inline std::string AloneOfPlace(std::int64_t place) { return "stall " + std::to_string(place); }

struct TradesSell {
    static constexpr Method kMethod{.Code = "trades.sell", .AtOnce = true};
    std::int64_t Sid = 0;  // the player's slot
    std::string Type;
    std::int64_t Amount = 0;
    bool FriendsMarket = false;
    std::int64_t Cost = 0;  // coins for all units together

    using Reply = RawJson;  // seconds until the bot buys it; if it isn't a number, the game computes them
    std::string Alone() const { return AloneOfPlace(Sid); }
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& seconds) const;
    friend void Describe(auto& f, TradesSell& r) {
        f("sid", r.Sid)("type", r.Type)("amount", r.Amount)("friendsMarket", r.FriendsMarket)("price", r.Cost);
    }
};

struct TradesCancelSell {
    static constexpr Method kMethod{.Code = "trades.cancelSell", .AtOnce = true};
    std::int64_t Sid = 0;
    bool FriendsMarket = false;

    std::string Alone() const { return AloneOfPlace(Sid); }
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, TradesCancelSell& r) { f("sid", r.Sid)("friendsMarket", r.FriendsMarket); }
};

struct TradesGetReward {
    static constexpr Method kMethod{.Code = "trades.getReward", .AtOnce = true};
    std::int64_t Sid = 0;
    bool FriendsMarket = false;

    std::string Alone() const { return AloneOfPlace(Sid); }
    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, TradesGetReward& r) { f("sid", r.Sid)("friendsMarket", r.FriendsMarket); }
};

struct TradesBuySlot {
    static constexpr Method kMethod{.Code = "trades.buySlot", .Alone = "trades.buySlot"};
    bool FriendsMarket = false;

    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, TradesBuySlot& r) { f("friendsMarket", r.FriendsMarket); }
};

struct TradesGetTrades {
    static constexpr Method kMethod{.Code = "trades.getTrades", .AtOnce = true};

    using Reply = SharedList<Net::Trade::Trade>;  // the offers on the radio
    friend void Describe(auto&, TradesGetTrades&) {}
};

struct TradesRefreshTrades {
    static constexpr Method kMethod{.Code = "trades.refreshTrades", .AtOnce = true, .Alone = "trades.refreshTrades"};

    using Reply = std::vector<std::string>;  // the ids of the new offers
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm, const Reply& ids) const;
    friend void Describe(auto&, TradesRefreshTrades&) {}
};

struct TradesGetMarket {
    static constexpr Method kMethod{.Code = "trades.getMarket", .AtOnce = true, .Sent = false};
    std::string Uid;

    friend void Describe(auto& f, TradesGetMarket& r) { f("uid", r.Uid); }
};

}  // namespace Requests
