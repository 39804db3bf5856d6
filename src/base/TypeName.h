#pragma once

#include <string_view>

// The name of a type with its namespaces, as written in the code: "Global", "Net::AuthResponse::Consum".
template <class T>
constexpr std::string_view TypeName() {
    std::string_view name = __PRETTY_FUNCTION__;
    name.remove_prefix(name.find("T = ") + 4);
    return name.substr(0, name.find_first_of(";]"));
}
