#pragma once

#include <cstdint>
#include <memory>

namespace Net::AuthResponse {
struct Market;
struct ReciveDataVegetableFriendHelp;
}  // namespace Net::AuthResponse
namespace Net::ChatMessage {
struct ChatMessage;
}

enum class EClientRestartReason : int { ServerRestart = 0 };

// Events that the server pushes to the game.
struct SE_IncomingFriendRequest {};
struct SE_FriendAdded {  // a player has accepted the friend request
    std::int64_t Seq;
};
struct SE_FriendRemoved {
    std::int64_t Seq;
};
struct SE_IncomingChatMessages {
    std::shared_ptr<Net::ChatMessage::ChatMessage> Message;
};
struct SE_ChatRequestDone {
    std::shared_ptr<Net::ChatMessage::ChatMessage> Message;
};
struct SE_MarketBuy {
    std::shared_ptr<Net::AuthResponse::Market> Market;
};
struct SE_VegetableFriendHelp {
    std::shared_ptr<Net::AuthResponse::ReciveDataVegetableFriendHelp> Data;
};
// Duration: seconds until the game restarts; 0 means 30 (MessageRestart).
struct SE_ServerRestart {
    EClientRestartReason Reason;
    std::int32_t Duration;
};
