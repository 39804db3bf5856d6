#pragma once

#include <cstdint>
#include <memory>

namespace Net::AuthResponse {
struct GiftMail;
}

// Friends, chat and markets.
struct E_FriendsUpdate {};
struct E_FriendsRemove {};
struct E_PlayerHasMovedAway {  // the farm that the player wanted to visit is gone
    std::int64_t ShortUid;
};
struct E_FriendsGetGiftMails {};
struct E_FriendsGetGiftFromMail {
    std::shared_ptr<Net::AuthResponse::GiftMail> GiftMail;
    bool IsGetGift;
};
struct E_FriendsShare {  // friends have given some of the goods that this message asks for
    std::int64_t MessageId;
};
struct E_ReciveNewChatMessage {};
struct E_GetFriendGiftOnMap {};
struct E_MenuFriendsAnimationScrollMenu {
    bool Show;
};
struct E_MenuFriendsSwitchState {
    bool Open;
};
struct E_MenuFriendsButtonAddFriendClick {};
struct E_RadioMarketUpdate {};
struct E_BotStoreUpdate {};
