#pragma once

#include <algorithm>
#include <string_view>

namespace Names {

// Whether it is valid as a player's name: not blank, at most 80 bytes, without control characters and angle brackets.
inline bool IsAllowed(std::string_view name) {
    constexpr std::size_t kLongest = 80;
    const auto isOdd = [](unsigned char letter) { return letter < 0x20 || letter == 0x7f || letter == '<' || letter == '>'; };
    return name.find_first_not_of(' ') != name.npos && name.size() <= kLongest && std::none_of(name.begin(), name.end(), isOdd);
}

}  // namespace Names
