#pragma once

#include <cstdint>
#include <memory>

#include "base/Vector.h"
#include "game/core/Callback.h"
#include "records/Social.h"
#include "rules/Friends.h"

// The player's friends. Their lists are in the player's record, and E_FriendsUpdate tells about changes. Only one of
// AddRequest, RemoveRequest and RemoveFriend can wait for the server at a time; another one fails meanwhile.
namespace FriendUtils {

using Net::AuthResponse::Friend;

inline bool IsNewRequest = false;  // there is a friend request that the player hasn't seen yet

std::int64_t FriendsLimit();
// Null when the player with this id is no friend.
std::shared_ptr<Friend> TryGetFriendDataByShortUid(std::int64_t seq);
bool IsFriendsLimitReached();

void GetFriends(Callback<> callbackEnd = {}, Callback<> callbackFailEnd = {});  // loads the lists again
// Sends a friend request to the player with this id, or accepts theirs. `callbackEnd` gets whether the two are friends now.
void AddRequest(std::int64_t shortUid, Callback<bool> callbackEnd = {}, Callback<> callbackFailEnd = {});
void RemoveRequest(std::int64_t shortUid, Callback<> callbackEnd = {}, Callback<> callbackFailEnd = {});
void RemoveFriend(std::int64_t shortUid, Callback<> callbackEnd = {}, Callback<> callbackFailEnd = {});
void RemoveUserFromFriends(std::int64_t shortUid);  // only in the game's own lists, without a request
// Call it when the other player has accepted a friend request. Null when the game knows of no such request.
std::shared_ptr<Friend> NoteAccepted(std::int64_t shortUid);
void GoHome();  // leaves a friend's farm; Game::GotoFriend goes to one
// Tells the player that this friend doesn't exist any more, and goes home if it is the farm on the screen.
void TellHasMovedAway(std::int64_t shortUid);
// Looks a player up. The result is null when there is no such player.
void GetFriendInfo(std::int64_t shortUid, Callback<std::shared_ptr<Net::FriendInfo::FriendInfo>> callbackEnd,
                   Callback<> callbackFailEnd = {});
// Buys a building for the friend whose farm is on the screen. `rewardPos` is the place of the action on the screen (How::From).
void BuyForFriend(std::int64_t seq, const Net::Static::BuildData& buildData, Vec3 rewardPos, Callback<> callbackEnd = {},
                  Callback<> callbackFailEnd = {});

}  // namespace FriendUtils
