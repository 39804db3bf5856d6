#include "web/Form.h"

#include <algorithm>
#include <charconv>

namespace {

constexpr std::size_t kLongestBoundary = 70;

std::string Decoded(std::string_view text) {
    std::string plain;
    plain.reserve(text.size());
    for (std::size_t i = 0; i < text.size(); ++i) {
        unsigned char letter = 0;
        if (text[i] == '%' && i + 2 < text.size() &&
            std::from_chars(&text[i + 1], &text[i + 3], letter, 16).ptr == &text[i + 3]) {
            plain += char(letter);
            i += 2;
        } else {
            plain += text[i] == '+' ? ' ' : text[i];
        }
    }
    return plain;
}

// Whether the headers of a part of the form name this field. The quotes around the name may be left out.
bool IsNamed(std::string_view headers, std::string_view name) {
    constexpr std::string_view kName = "name=";
    for (std::size_t at = 0; (at = headers.find(kName, at)) != headers.npos;) {
        const bool isWhole = at > 0 && (headers[at - 1] == ' ' || headers[at - 1] == ';');  // not "filename="
        at += kName.size();
        std::string value(headers.substr(at, headers.find_first_of(";\r", at) - at));
        std::erase(value, '"');
        if (isWhole && value == name) return true;
    }
    return false;
}

}  // namespace

std::string FieldOf(std::string_view type, std::string_view body, std::string_view name) {
    const std::size_t at = type.find("boundary=");
    if (at == type.npos) {
        const std::string key = std::string(name) + "=";
        for (std::size_t begin = 0; begin < body.size();) {
            const std::size_t end = std::min(body.find('&', begin), body.size());
            const std::string_view pair = body.substr(begin, end - begin);
            if (pair.starts_with(key)) return Decoded(pair.substr(key.size()));
            begin = end + 1;
        }
        return {};
    }
    std::string line = "--" + std::string(type.substr(at + 9, type.find(';', at) - at - 9));
    std::erase(line, '"');
    if (line.size() > kLongestBoundary + 2) return {};
    const std::string next = "\r\n" + line;
    for (std::size_t part = body.find(line); part != body.npos;) {
        const std::size_t start = body.find("\r\n\r\n", part), end = body.find(next, part);
        if (start == body.npos || end == body.npos || end < start + 4) return {};
        if (IsNamed(body.substr(part, start - part), name)) return std::string(body.substr(start + 4, end - start - 4));
        part = end + 2;
    }
    return {};
}
