#pragma once

#include <cstdint>
#include <memory>

#include "base/Vector.h"
#include "game/core/Callback.h"
#include "records/Social.h"
#include "rules/Friends.h"

// The player's friends: their lists stand in his own record, and whoever shows them hears E_FriendsUpdate. Of the actions that
// wait for the server one runs at a time; the others fail meanwhile.
namespace FriendUtils {

using Net::AuthResponse::Friend;

inline bool IsNewRequest = false;  // somebody has asked, and the player has not seen it yet

std::int64_t FriendsLimit();
// Null when he is no friend.
std::shared_ptr<Friend> TryGetFriendDataByShortUid(std::int64_t seq);
bool HasMostFriends();  // there is room for no more

void GetFriends(Callback<> callbackEnd = {}, Callback<> callbackFailEnd = {});  // the lists anew
// Asks a player, or accepts that he has asked; the answer is whether they are friends now.
void AddRequest(std::int64_t shortUid, Callback<bool> callbackEnd = {}, Callback<> callbackFailEnd = {});
void RemoveRequest(std::int64_t shortUid, Callback<> callbackEnd = {}, Callback<> callbackFailEnd = {});
void RemoveFriend(std::int64_t shortUid, Callback<> callbackEnd = {}, Callback<> callbackFailEnd = {});
void RemoveUserFromFriends(std::int64_t shortUid);            // from all lists, without asking
std::shared_ptr<Friend> NoteAccepted(std::int64_t shortUid);  // whom the player had asked; null when he isn't known
void GoHome();                                                // from another's farm; Game::GotoFriend leads there
// Tells that there is no such player any more, and leads home from his farm.
void TellHasMovedAway(std::int64_t shortUid);
// Looks a player up; none when there is no such player.
void GetFriendInfo(std::int64_t shortUid, Callback<std::shared_ptr<Net::FriendInfo::FriendInfo>> callbackEnd,
                   Callback<> callbackFailEnd = {});
// A building for the friend whose farm is on the screen; what is spent shows at the place.
void BuyForFriend(std::int64_t seq, const Net::Static::BuildData& buildData, Vec3 rewardPos, Callback<> callbackEnd = {},
                  Callback<> callbackFailEnd = {});

}  // namespace FriendUtils
