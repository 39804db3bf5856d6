#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// A value that is kept as the JSON text it came as. Empty is none.
struct RawJson {
    std::string Text;

    static RawJson Of(std::int64_t number);
    static RawJson Of(bool flag);
    static RawJson Of(std::string_view text);
    // Numbers, true and false as 1 and 0, and texts that hold a number; empty for anything else.
    std::optional<double> AsNumber() const;
    std::optional<std::string> AsText() const;
    // A text without its quotes, anything else as it came: so records can be read that a server sends as a text.
    std::string Bare() const { return AsText().value_or(Text); }
    bool operator==(const RawJson&) const = default;
};
