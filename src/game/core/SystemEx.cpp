#include "game/core/SystemEx.h"

std::string StringEx::ConvertAnalyticsParam(std::string_view name) {
    std::string text(name);
    for (auto [old, now] : {std::pair{"___", "_"}, {"__", "-"}, {"_", " "}})
        for (std::size_t at = text.find(old); at != text.npos; at = text.find(old, at + 1))
            text.replace(at, std::string_view(old).size(), now);
    return text;
}
