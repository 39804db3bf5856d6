#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace StringUtils {

// A number for display, with non-breaking spaces between groups of three digits.
std::string PrettyBigNumber(std::int64_t value);
std::string TwoDecimals(double value);  // without groups, for data: "12345.60"

// The length of a text in Latin letters, for estimating how long it takes to read. A Japanese character counts as three.
std::size_t ReadingLength(std::string_view text);

bool IsNullOrWhiteSpace(std::string_view text);
std::string ToUpperFirst(std::string_view text);
std::string ToLowerFirst(std::string_view text);
// For URLs and file names: keeps letters, digits and the characters in `plain`, and replaces everything else by %XX.
std::string PercentEncoded(std::string_view text, std::string_view plain);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);  // only for ASCII letters

}  // namespace StringUtils

namespace Utils {

// "1.5Kb"
std::string ParseBytes(std::int64_t bytes);

}  // namespace Utils
