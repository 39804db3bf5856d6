#include "base/StringUtils.h"

#include <algorithm>
#include <cctype>
#include <cstdio>

#include "base/MathUtils.h"

std::string StringUtils::PrettyBigNumber(std::int64_t value) {
    std::string digits = std::to_string(value), text;
    const std::size_t sign = digits[0] == '-';
    for (std::size_t i = 0; i < digits.size(); ++i) {
        if (i > sign && (digits.size() - i) % 3 == 0) text += "\u00A0";
        text += digits[i];
    }
    return text;
}

std::string StringUtils::TwoDecimals(double value) {
    char text[48];
    std::snprintf(text, sizeof text, "%.2f", value);
    return text;
}

// Roughly the length in bytes: in UTF-8 a Japanese character takes three. Two-byte characters ("ü", "ж") count as one.
std::size_t StringUtils::ReadingLength(std::string_view text) {
    return text.size() - std::size_t(std::ranges::count_if(text, [](char byte) { return (byte & 0xe0) == 0xc0; }));
}

bool StringUtils::IsNullOrWhiteSpace(std::string_view text) { return text.find_first_not_of(" \t\r\n\v\f") == text.npos; }

std::string StringUtils::PercentEncoded(std::string_view text, std::string_view plain) {
    std::string encoded;
    for (unsigned char letter : text) {
        if (std::isalnum(letter) || plain.find(char(letter)) != plain.npos) {
            encoded += char(letter);
        } else {
            char code[4];
            std::snprintf(code, sizeof code, "%%%02X", letter);
            encoded += code;
        }
    }
    return encoded;
}

bool StringUtils::EqualsIgnoreCase(std::string_view a, std::string_view b) {
    const auto lower = [](char letter) { return letter >= 'A' && letter <= 'Z' ? char(letter + 32) : letter; };
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return lower(x) == lower(y); });
}

std::string StringUtils::ToUpperFirst(std::string_view text) {
    std::string result(text);
    if (result.empty()) return result;
    unsigned char first = static_cast<unsigned char>(result[0]), second = 0;
    if (result.size() > 1) second = static_cast<unsigned char>(result[1]);
    if (first >= 'a' && first <= 'z')
        first -= 0x20;
    else if (first == 0xc3 && second >= 0xa0 && second != 0xb7)
        second -= 0x20;  // à to þ
    else if (first == 0xd0 && second >= 0xb0)
        second -= 0x20;  // а to п
    else if (first == 0xd1 && second < 0x90)
        first = 0xd0, second += 0x20;  // р to я
    result[0] = char(first);
    if (result.size() > 1) result[1] = char(second);
    return result;
}

std::string StringUtils::ToLowerFirst(std::string_view text) {
    std::string result(text);
    if (result.empty()) return result;
    unsigned char first = static_cast<unsigned char>(result[0]), second = 0;
    if (result.size() > 1) second = static_cast<unsigned char>(result[1]);
    if (first >= 'A' && first <= 'Z')
        first += 0x20;
    else if (first == 0xc3 && second < 0x9f && second != 0x97)
        second += 0x20;  // À to Þ
    else if (first == 0xd0 && second >= 0x90 && second < 0xa0)
        second += 0x20;  // А to П
    else if (first == 0xd0 && second >= 0xa0 && second < 0xb0)
        first = 0xd1, second -= 0x20;  // Р to Я
    result[0] = char(first);
    if (result.size() > 1) result[1] = char(second);
    return result;
}

std::string Utils::ParseBytes(std::int64_t bytes) {
    constexpr const char* kUnits[] = {"b", "Kb", "Mb", "Gb", "Tb", "Pb", "Eb"};
    if (bytes <= 0) return "0b";
    int unit = 0;
    double value = double(bytes);
    for (; value >= 1024 && unit < 6; ++unit) value /= 1024;
    char text[32];
    std::snprintf(text, sizeof text, "%.1f%s", double(MathUtils::TrueMathRoundToLong(value * 10)) / 10, kUnits[unit]);
    return text;
}
