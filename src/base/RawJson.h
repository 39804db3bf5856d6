#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// A JSON value that is kept as its JSON text. An empty text means that there is no value.
struct RawJson {
    std::string Text;

    static RawJson Of(std::int64_t number);
    static RawJson Of(bool flag);
    static RawJson Of(std::string_view text);
    // The value of a number, of a text that contains a number, or 1 and 0 for true and false. Empty for anything else.
    std::optional<double> AsNumber() const;
    std::optional<std::string> AsText() const;
    // The contents of a JSON string, or the unchanged JSON of any other value. A server may send a record as a string that
    // contains its JSON.
    std::string Bare() const { return AsText().value_or(Text); }
    bool operator==(const RawJson&) const = default;
};
