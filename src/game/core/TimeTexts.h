#pragma once

#include <cstdint>
#include <string>

// Durations as text.
namespace ProjectUtils {

// The two largest units that are not zero, in the player's language: "2d 5h", "45s". With showZeroValue "3h 0m" instead of
// "3h".
std::string ParseTimeGood(std::int64_t seconds, bool showZeroValue = false);
std::string ParseTimeHM(std::int64_t seconds);
// For logs, always in English.
std::string ParseTimeGoodV2(std::int64_t milliseconds);
// A cache tag for the log: "1600000000000 : 13.09.2020 - 12:26" for milliseconds since 1970, otherwise what is wrong with it.
std::string GetCacheInfo(const std::string& tag);

}  // namespace ProjectUtils
