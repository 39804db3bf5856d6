#pragma once

#include <string>
#include <string_view>

#include "base/EnumName.h"
#include "base/Json.h"

namespace StringEx {

// Prepares a name for the statistics. Replaces "___" by "_", then "__" by "-", then "_" by a space.
std::string ConvertAnalyticsParam(std::string_view name);

}  // namespace StringEx

namespace SystemEx {

template <class E>
std::string ConvertAnalyticsParam(E value) {
    return StringEx::ConvertAnalyticsParam(EnumName(value));
}

}  // namespace SystemEx
