#include "base/Format.h"

#include <charconv>

namespace Formatting {

namespace {
template <class T, class... How>
std::string Digits(T value, How... how) {
    char text[400];  // very small fractions have more than 300 digits
    return {text, std::to_chars(text, text + sizeof text, value, how...).ptr};
}
}  // namespace

// Never uses the form 1e+05.
std::string Text(double value) { return Digits(value, std::chars_format::fixed); }
std::string Text(float value) { return Digits(value, std::chars_format::fixed); }
std::string Text(std::int64_t value) { return Digits(value); }
std::string Text(std::uint64_t value) { return Digits(value); }

std::string Fill(std::string_view pattern, std::initializer_list<std::string> values) {
    std::string text;
    text.reserve(pattern.size() + 32);
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        std::size_t index = i + 1 < pattern.size() ? std::size_t(pattern[i + 1] - '0') : values.size();
        if (pattern[i] == '{' && index < values.size() && i + 2 < pattern.size() && pattern[i + 2] == '}') {
            text += values.begin()[index];
            i += 2;
        } else {
            text += pattern[i];
        }
    }
    return text;
}

}  // namespace Formatting
