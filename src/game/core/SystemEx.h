#pragma once

#include <string>
#include <string_view>

#include "base/EnumName.h"
#include "base/Json.h"
#include "base/Vector.h"

namespace StringEx {

// "#RRGGBB" or "#RRGGBBAA"; transparent black, with an error, for anything else.
Color ToColor(std::string_view text);

// A name as the statistics write it: "___" becomes "_", "__" a dash, then "_" a space.
std::string ConvertAnalyticsParam(std::string_view name);

}  // namespace StringEx

namespace SystemEx {

template <class E>
std::string ConvertAnalyticsParam(E value) {
    return StringEx::ConvertAnalyticsParam(EnumName(value));
}

}  // namespace SystemEx
