#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Players are known to each other by a short id.
namespace ProjectUtils {

std::string GetShortStringID(std::int64_t number);                      // 27 gives "10"
std::int64_t GetShortUid(std::string_view text);                        // -1 for a text that no player has
std::string GetUserName(std::int64_t shortUid, std::string_view name);  // "P#10" without a name

// The id of a new building or slot. Client and server count alike, so the client never asks for it.
template <class Player>
std::int64_t NextId(Player& player) {
    return ++player.Service.IndexId;
}

}  // namespace ProjectUtils

// The same in a record: "p27".
namespace PlayerIds {

std::string UidOf(std::int64_t shortUid);
std::int64_t ShortUidOf(std::string_view uid);  // -1 for any other text

}  // namespace PlayerIds
