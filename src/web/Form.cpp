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
    const std::string key = " name=\"" + std::string(name) + "\"", next = "\r\n" + line;
    for (std::size_t part = body.find(line); part != body.npos;) {
        const std::size_t start = body.find("\r\n\r\n", part), end = body.find(next, part);
        if (start == body.npos || end == body.npos || end < start + 4) return {};
        if (body.substr(part, start - part).find(key) != body.npos) return std::string(body.substr(start + 4, end - start - 4));
        part = end + 2;
    }
    return {};
}
