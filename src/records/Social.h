#pragma once

#include "records/Consum.h"

namespace Net::AuthResponse {

struct Friend {
    std::string Name;
    std::int64_t Level = 0;
    bool Market = false;
    bool Gift = false;
    bool FbFriend = false;
    bool Inactive = false;
    bool SeasonPass = false;
    std::int64_t Expire = 0;  // when a friend request ends

    friend void Describe(auto& f, Friend& r) {
        f("name", r.Name)("level", r.Level)("market", r.Market)("gift", r.Gift)("fbFriend", r.FbFriend)("inactive", r.Inactive);
        f("seasonPass", r.SeasonPass)("expire", r.Expire);
    }
};

// The maps' keys are the other players' short ids.
struct Friends {
    std::map<std::int64_t, std::shared_ptr<Friend>> List;
    std::map<std::int64_t, std::shared_ptr<Friend>> Active;
    std::map<std::int64_t, std::shared_ptr<Friend>> Incoming;
    std::map<std::int64_t, std::shared_ptr<Friend>> Outgoing;

    friend void Describe(auto& f, Friends& r) {
        f("list", r.List)("active", r.Active)("incoming", r.Incoming)("outgoing", r.Outgoing);
    }
};

struct GiftMailReward {
    std::int64_t ShortUid = 0;
    std::optional<Consum> Gift;
    std::string Name;
    std::string SeasonId;

    friend void Describe(auto& f, GiftMailReward& r) {
        f("seq", r.ShortUid)("gift", r.Gift)("name", r.Name)("seasonId", r.SeasonId);
    }
};

// A mail with gifts.
struct GiftMail {
    std::string Id;
    std::int64_t Mid = 0;
    std::string Type;
    std::int64_t Time = 0;
    std::string MessageKey;
    std::int64_t RatingPlace = 0;
    std::vector<GiftMailReward> GiftMailRewards;
    Timer ExpirationTimer;

    friend void Describe(auto& f, GiftMail& r) {
        f("id", r.Id)("mid", r.Mid)("type", r.Type)("time", r.Time)("messageKey", r.MessageKey)("ratingPlace", r.RatingPlace);
        f("giftMailRewards", r.GiftMailRewards)("expirationTimer", r.ExpirationTimer);
    }
};

// A slot of a player's market.
struct Market {
    std::int64_t Id = 0;
    std::optional<Net::AuthResponse::Consum> Consum;  // empty if the slot is empty
    std::optional<Net::AuthResponse::Consum> Price;
    std::int64_t Duration = 0;
    std::int64_t StartTime = 0;
    bool ForFriends = false;
    bool ForGlobal = false;
    std::string Uid;  // the buyer, empty until sold; at another player's stall, the seller
    bool Global = false;
    std::string Name;           // the buyer's name
    std::int64_t ShortUid = 0;  // the buyer's short id

    friend void Describe(auto& f, Market& r) {
        f("id", r.Id)("consum", r.Consum)("price", r.Price)("duration", r.Duration)("startTime", r.StartTime);
        f("forFriends", r.ForFriends)("forGlobal", r.ForGlobal)("uid", r.Uid)("global", r.Global)("name", r.Name);
        f("seq", r.ShortUid);
    }
};

// An offer in Gustav's shop.
struct NyMarket {
    std::int64_t Id = 0;
    Net::AuthResponse::Consum Consum;
    Net::AuthResponse::Consum Price;
    std::string Uid;  // "1" once bought

    friend void Describe(auto& f, NyMarket& r) { f("id", r.Id)("consum", r.Consum)("price", r.Price)("uid", r.Uid); }
};

}  // namespace Net::AuthResponse

namespace Net::Markets {

struct Markets {
    SharedList<Net::AuthResponse::Market> Market;
    SharedList<Net::AuthResponse::Market> FriendsMarket;

    friend void Describe(auto& f, Markets& r) { f("market", r.Market)("friendsMarket", r.FriendsMarket); }
};

}  // namespace Net::Markets

namespace Net::Trade {

// An offer on the radio.
struct Trade {
    std::int64_t Id = -1;
    Net::AuthResponse::Consum Consum;
    Net::AuthResponse::Consum Price;
    std::int64_t Duration = -1;
    std::int64_t StartTime = -1;
    bool ForFriends = false;
    bool ForGlobal = false;
    std::string Uid;
    bool Global = false;
    std::string Owner;  // the seller: "p27", or "1" for the bot
    std::string Name;
    bool InActive = false;

    friend void Describe(auto& f, Trade& r) {
        f("id", r.Id)("consum", r.Consum)("price", r.Price)("duration", r.Duration)("startTime", r.StartTime);
        f("forFriends", r.ForFriends)("forGlobal", r.ForGlobal)("uid", r.Uid)("global", r.Global)("owner", r.Owner);
        f("name", r.Name)("inactive", r.InActive);
    }
};

}  // namespace Net::Trade

namespace Net::ChatMessage {

struct MessageConsum {
    std::string Type;
    std::int64_t Amount = 0;
    std::int64_t SharedAmount = 0;  // how much friends have given so far

    friend void Describe(auto& f, MessageConsum& r) { f("type", r.Type)("amount", r.Amount)("sharedAmount", r.SharedAmount); }
};

struct Message {
    std::optional<MessageConsum> Consum;
    std::string Sticker;

    friend void Describe(auto& f, Message& r) { f("consum", r.Consum)("sticker", r.Sticker); }
};

struct ChatMessage {
    std::int64_t Id = 0;
    std::int64_t ShortUid = 0;
    Net::ChatMessage::Message Message;
    std::int64_t Expire = 0;

    friend void Describe(auto& f, ChatMessage& r) { f("mid", r.Id)("seq", r.ShortUid)("message", r.Message)("expire", r.Expire); }
};

}  // namespace Net::ChatMessage

namespace Net::FriendInfo {

struct FriendInfo {
    std::int64_t Level = 0;
    std::string Name;
    SharedList<Net::AuthResponse::Market> Market;
    SharedList<Net::AuthResponse::Market> FriendsMarket;

    friend void Describe(auto& f, FriendInfo& r) {
        f("level", r.Level)("name", r.Name)("market", r.Market)("friendsMarket", r.FriendsMarket);
    }
};

}  // namespace Net::FriendInfo

namespace Net::FriendsBuyResponse {

struct FriendsBuyResponse {
    bool Expire = false;
    std::string Uid;

    friend void Describe(auto& f, FriendsBuyResponse& r) { f("expire", r.Expire)("uid", r.Uid); }
};

}  // namespace Net::FriendsBuyResponse
