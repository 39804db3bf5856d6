#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Players are known to each other by a short id.
namespace ProjectUtils {

std::string GetShortStringID(std::int64_t number);                      // 27 gives "10"
std::int64_t GetShortUid(std::string_view text);                        // -1 for a text that no player has
std::string GetUid(std::int64_t shortUid);                              // the same in a record: "p27"
std::int64_t GetShortUidOf(std::string_view uid);                       // -1 for any other text
std::string GetUserName(std::int64_t shortUid, std::string_view name);  // "P#10" without a name

// The id of a new building or slot. Client and server count alike, so the client never asks for it.
template <class Player>
std::int64_t NextId(Player& player) {
    return ++player.Service.IndexId;
}

}  // namespace ProjectUtils
