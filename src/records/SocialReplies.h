#pragma once

#include "records/Social.h"

// Replies about friends, their talk and their trade.
namespace Requests {

struct FriendsAddRequestResponse {
    bool Request = false;     // it waits for the other player
    bool Friendship = false;  // both had asked
    bool Notfound = false;
    std::shared_ptr<Net::AuthResponse::Friend> Friend;

    friend void Describe(auto& f, FriendsAddRequestResponse& r) {
        f("request", r.Request)("friendship", r.Friendship)("notfound", r.Notfound)("friend", r.Friend);
    }
};

// Comes with the refusal to refresh the store before its time.
struct BotStoreTimerRefreshBotStoreResponse {
    std::int64_t Correction = 0;  // seconds until the next refresh

    friend void Describe(auto& f, BotStoreTimerRefreshBotStoreResponse& r) { f("correction", r.Correction); }
};

struct SendMessageResponse {
    std::int64_t Mid = 0;
    SharedList<Net::ChatMessage::ChatMessage> Messages;

    friend void Describe(auto& f, SendMessageResponse& r) { f("mid", r.Mid)("messages", r.Messages); }
};

struct ShareResponse {
    std::int64_t RemainingAmount = 0;  // still asked for

    friend void Describe(auto& f, ShareResponse& r) { f("remainingAmount", r.RemainingAmount); }
};

}  // namespace Requests
