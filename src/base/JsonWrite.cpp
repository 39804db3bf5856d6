#include <charconv>
#include <cmath>

#include "base/Json.h"
#include "base/Values.h"

// Writing records as JSON.

namespace {

using namespace Values;
using Kind = Shape::Kind;

void WriteText(std::string& out, std::string_view text) {
    static constexpr char kHex[] = "0123456789abcdef";
    out += '"';
    std::size_t done = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const unsigned char c = text[i];
        if (c >= 0x20 && c != '"' && c != '\\') continue;
        out.append(text, done, i - done);
        done = i + 1;
        out += '\\';
        switch (c) {
            case '"': out += '"'; break;
            case '\\': out += '\\'; break;
            case '\n': out += 'n'; break;
            case '\r': out += 'r'; break;
            case '\t': out += 't'; break;
            default: out.append("u00").append(1, kHex[c >> 4]).append(1, kHex[c & 15]);
        }
    }
    out.append(text, done);
    out += '"';
}

template <class Number>
void WriteNumber(std::string& out, Number number) {
    char digits[64];
    out.append(digits, std::to_chars(digits, std::end(digits), number).ptr);
}

class Writer {
 public:
    Writer(std::string& out, bool whole) : _out(out), _whole(whole) {}

    void Write(const Shape& shape, const void* value) {
        switch (shape.Is) {
            case Kind::Bool: _out += At<bool>(value) ? "true" : "false"; return;
            case Kind::Signed: return WriteNumber(_out, Signed(shape, value));
            case Kind::Unsigned: return WriteNumber(_out, Unsigned(shape, value));
            case Kind::Float:
                if (shape.Size == sizeof(float)) return WriteFraction(At<float>(value));
                return WriteFraction(At<double>(value));
            case Kind::Text: return WriteText(_out, At<std::string>(value));
            case Kind::View: return WriteText(_out, At<std::string_view>(value));
            case Kind::Raw: _out += At<RawJson>(value).Text.empty() ? "null" : std::string_view(At<RawJson>(value).Text); return;
            case Kind::Choice: {
                std::size_t index = Unsigned(shape, value);
                const auto names = shape.Choices();
                return WriteText(_out, index < names.size() ? names[index] : "");
            }
            case Kind::Maybe:
                if (const auto items = shape.List(value); items.Count)
                    Write(*shape.Inner, items.First);
                else
                    _out += "null";
                return;
            case Kind::List: {
                Begin('[');
                const auto items = shape.List(value);
                const char* item = static_cast<const char*>(items.First);
                for (std::size_t i = 0; i < items.Count; ++i, item += shape.Inner->Size) {
                    Next();
                    Write(*shape.Inner, item);
                }
                return End(']');
            }
            case Kind::Map: {
                Begin('{');
                struct Context {
                    Writer& writer;
                    const Shape& inner;
                } context{*this, *shape.Inner};
                shape.Each(value, &context, [](void* c, std::string_view key, const void* element) {
                    auto& [writer, inner] = *static_cast<Context*>(c);
                    writer.Key(key);
                    writer.Write(inner, element);
                });
                return End('}');
            }
            case Kind::Record:
                Begin('{');
                for (const Field& field : shape.Members()) {
                    const void* member = Member(value, field);
                    if (!_whole && HoldsNone(*field.Type, member)) continue;
                    Key(field.Key);
                    Write(*field.Type, member);
                }
                return End('}');
        }
    }

 private:
    static bool HoldsNone(const Shape& shape, const void* value) {
        switch (shape.Is) {
            case Kind::Text: return At<std::string>(value).empty();
            case Kind::View: return !At<std::string_view>(value).data();
            case Kind::Raw: return At<RawJson>(value).Text.empty();
            case Kind::Maybe: return shape.List(value).Count == 0;
            default: return false;
        }
    }

    template <class Number>
    void WriteFraction(Number number) {
        if (std::isfinite(number))
            WriteNumber(_out, number);
        else
            _out += '0';
    }

    void Key(std::string_view key) {
        Next();
        WriteText(_out, key);
        _out += ':';
    }

    void Begin(char bracket) {
        _out += bracket;
        _first = true;
    }

    void Next() {
        if (!_first) _out += ',';
        _first = false;
    }

    void End(char bracket) {
        _first = false;
        _out += bracket;
    }

    std::string& _out;
    const bool _whole;
    bool _first = true;
};

}  // namespace

namespace Shapes {

std::string KeyText(std::int64_t key) { return std::to_string(key); }

std::optional<std::int64_t> KeyNumber(std::string_view text) {
    std::int64_t number = 0;
    const auto [end, code] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (code != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

}  // namespace Shapes

RawJson RawJson::Of(std::int64_t number) { return {std::to_string(number)}; }

RawJson RawJson::Of(bool flag) { return {flag ? "true" : "false"}; }

RawJson RawJson::Of(std::string_view text) { return {Json::Quote(text)}; }

std::optional<double> RawJson::AsNumber() const {
    std::string_view text = Text;
    if (text == "true") return 1;
    if (text == "false") return 0;
    if (text.size() > 1 && text.front() == '"') text = text.substr(1, text.size() - 2);
    double number = 0;
    const auto [end, code] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (text.empty() || code != std::errc() || end != text.data() + text.size() || !std::isfinite(number)) return {};
    return number;
}

std::optional<std::string> RawJson::AsText() const {
    std::string text;
    if (!Text.starts_with('"') || !FromJson(Text, text)) return {};
    return text;
}

namespace Json {

void Write(std::string& out, const Shape& shape, const void* value, bool whole) { Writer(out, whole).Write(shape, value); }

std::string Quote(std::string_view text) {
    std::string out;
    WriteText(out, text);
    return out;
}

}  // namespace Json
