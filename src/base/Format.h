#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

namespace Formatting {

std::string Text(double value);
std::string Text(std::int64_t value);
std::string Text(std::uint64_t value);
inline std::string Text(bool value) { return value ? "True" : "False"; }
inline std::string Text(std::string_view value) { return std::string(value); }
inline std::string Text(const char* value) { return value; }  // else it would be a bool
template <std::integral T>
std::string Text(T value) {
    if constexpr (std::signed_integral<T>)
        return Text(std::int64_t(value));
    else
        return Text(std::uint64_t(value));
}
std::string Fill(std::string_view pattern, std::initializer_list<std::string> values);

}  // namespace Formatting

// "{0} of {1}" with the values in their places. A place without a value stays as it is.
template <class... T>
std::string Format(std::string_view pattern, const T&... values) {
    return Formatting::Fill(pattern, {Formatting::Text(values)...});
}
