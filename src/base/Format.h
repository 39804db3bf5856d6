#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

namespace Formatting {

std::string Text(double value);
std::string Text(float value);
std::string Text(std::int64_t value);
std::string Text(std::uint64_t value);
inline std::string Text(bool value) { return value ? "True" : "False"; }
inline std::string Text(std::string_view value) { return std::string(value); }
inline std::string Text(const char* value) { return value; }  // without this overload, the bool one would be chosen
template <std::integral T>
std::string Text(T value) {
    if constexpr (std::signed_integral<T>)
        return Text(std::int64_t(value));
    else
        return Text(std::uint64_t(value));
}
std::string Fill(std::string_view pattern, std::initializer_list<std::string> values);

}  // namespace Formatting

// Replaces "{0}", "{1}" and so on by the values. A placeholder without a value is left unchanged.
template <class... T>
std::string Format(std::string_view pattern, const T&... values) {
    return Formatting::Fill(pattern, {Formatting::Text(values)...});
}
