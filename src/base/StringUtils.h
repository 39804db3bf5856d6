#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace StringUtils {

// An amount for people: groups of three digits with a thin gap that does not break the line.
std::string PrettyBigNumber(std::int64_t value);
// The same for a value with two decimals.
std::string PrettyDecimal(double value);

bool IsNullOrWhiteSpace(std::string_view text);
std::string ToUpperFirst(std::string_view text);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);  // of Latin letters

}  // namespace StringUtils

namespace Utils {

// "1.5Kb"
std::string ParseBytes(std::int64_t bytes);

}  // namespace Utils
