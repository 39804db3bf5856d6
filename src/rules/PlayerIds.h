#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Players see each other's ids in a short form: digits and capital letters, in base 27.
namespace ProjectUtils {

std::string GetShortStringID(std::int64_t number);                      // 27 gives "10"
std::int64_t GetShortUid(std::string_view text);                        // -1 for an invalid text
std::string GetUserName(std::int64_t shortUid, std::string_view name);  // "P#10" without a name

// The id of a new building or slot. The game and the server assign the same ids independently, so they must create things in
// the same order.
template <class Player>
std::int64_t NextId(Player& player) {
    return ++player.Service.IndexId;
}

}  // namespace ProjectUtils

// The player's id as it is written in records: "p27".
namespace PlayerIds {

std::string UidOf(std::int64_t shortUid);
std::int64_t ShortUidOf(std::string_view uid);  // -1 for any other text

}  // namespace PlayerIds
