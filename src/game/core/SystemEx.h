#pragma once

#include <string>
#include <string_view>

#include "base/EnumName.h"
#include "base/Json.h"

namespace StringEx {

// A name as the statistics write it: "___" becomes "_", "__" a dash, then "_" a space.
std::string ConvertAnalyticsParam(std::string_view name);

}  // namespace StringEx

namespace SystemEx {

template <class E>
std::string ConvertAnalyticsParam(E value) {
    return StringEx::ConvertAnalyticsParam(EnumName(value));
}

}  // namespace SystemEx
