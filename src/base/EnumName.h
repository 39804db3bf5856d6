#pragma once

#include <algorithm>
#include <array>
#include <string_view>
#include <type_traits>
#include <utility>

namespace EnumNames {

template <auto Value>
constexpr std::string_view Of() {
    std::string_view name = __PRETTY_FUNCTION__;
    name.remove_prefix(name.find("Value = ") + 8);
    name = name.substr(0, name.find_first_of(";]"));
    if (name[0] == '(' || (name[0] >= '0' && name[0] <= '9')) return {};  // there is no enumerator with this value
    return name.substr(name.rfind(':') + 1);
}

template <class E, int... Index>
constexpr std::array<std::string_view, sizeof...(Index)> All(std::integer_sequence<int, Index...>) {
    return {Of<static_cast<E>(Index)>()...};
}
template <class E>
inline constexpr auto kAll = All<E>(std::make_integer_sequence<int, 128>());

}  // namespace EnumNames

// The name of an enumerator as written in the code. Empty when there is none, or when its value isn't between 0 and 127.
template <class E>
std::string_view EnumName(E value) {
    const auto index = static_cast<std::size_t>(static_cast<std::underlying_type_t<E>>(value));
    return index < EnumNames::kAll<E>.size() ? EnumNames::kAll<E>[index] : std::string_view{};
}

// How many enumerators follow one another from 0 on.
template <class E>
inline constexpr int kEnumCount = int(std::ranges::find(EnumNames::kAll<E>, "") - EnumNames::kAll<E>.begin());
