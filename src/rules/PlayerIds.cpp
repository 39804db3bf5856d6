#include "rules/PlayerIds.h"

#include "base/Fields.h"

#include <algorithm>
#include <limits>

namespace ProjectUtils {

namespace {
constexpr std::string_view kLetters = "0123456789CDFHJKLMNPQRTVWXY";
}

std::string GetShortStringID(std::int64_t number) {
    std::string text;
    number = std::max<std::int64_t>(0, number);  // ids are never negative
    do text.insert(text.begin(), kLetters[std::size_t(number % 27)]);
    while (number /= 27);
    return text;
}

std::int64_t GetShortUid(std::string_view text) {
    std::int64_t number = text.empty() ? -1 : 0;
    for (char letter : text) {
        const auto digit = kLetters.find(letter);
        if (digit == kLetters.npos || number > (std::numeric_limits<std::int64_t>::max() - 26) / 27) return -1;
        number = number * 27 + std::int64_t(digit);
    }
    return number;
}

std::string GetUserName(std::int64_t shortUid, std::string_view name) {
    return name.empty() ? "P#" + GetShortStringID(shortUid) : std::string(name);
}

}  // namespace ProjectUtils

namespace PlayerIds {

std::string UidOf(std::int64_t shortUid) { return "p" + std::to_string(shortUid); }

std::int64_t ShortUidOf(std::string_view uid) {
    return uid.starts_with('p') ? Shapes::KeyNumber(uid.substr(1)).value_or(-1) : -1;
}

}  // namespace PlayerIds
