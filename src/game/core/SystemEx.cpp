#include "game/core/SystemEx.h"

#include <charconv>

#include "game/core/DebugX.h"

Color StringEx::ToColor(std::string_view text) {
    std::string digits(text.starts_with('#') ? text.substr(1) : text);
    if (digits.size() == 6) digits += "FF";
    std::uint32_t value = 0;
    const auto read = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    if (read.ec != std::errc{} || read.ptr != digits.data() + digits.size()) {
        DebugX::LogError("Fail convert '" + digits + "' to int32 !!!");
        return {0, 0, 0, 0};
    }
    auto part = [&](int shift) { return float(value >> shift & 255) / 255; };
    return {part(24), part(16), part(8), part(0)};
}

std::string StringEx::ConvertAnalyticsParam(std::string_view name) {
    std::string text(name);
    for (auto [old, now] : {std::pair{"___", "_"}, {"__", "-"}, {"_", " "}})
        for (std::size_t at = text.find(old); at != text.npos; at = text.find(old, at + 1))
            text.replace(at, std::string_view(old).size(), now);
    return text;
}
