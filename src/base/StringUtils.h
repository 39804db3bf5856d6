#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace StringUtils {

// An amount for people: groups of three digits with a thin gap that does not break the line.
std::string PrettyBigNumber(std::int64_t value);
std::string TwoDecimals(double value);  // for machines: "12345.60"

// How much there is to read, in Latin letters: a Japanese one says as much as three.
std::size_t ReadingLength(std::string_view text);

bool IsNullOrWhiteSpace(std::string_view text);
std::string ToUpperFirst(std::string_view text);
std::string ToLowerFirst(std::string_view text);
// For addresses and file names: letters, digits and the given signs stay, everything else becomes %XX.
std::string PercentEncoded(std::string_view text, std::string_view plain);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);  // of Latin letters

}  // namespace StringUtils

namespace Utils {

// "1.5Kb"
std::string ParseBytes(std::int64_t bytes);

}  // namespace Utils
