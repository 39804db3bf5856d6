#include "base/Json.h"

#include "base/Fault.h"

// Its checks are for those who develop it, and slow.
#define NDEBUG
#include <simdjson.h>

#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>

namespace {

using Kind = Shape::Kind;
namespace od = simdjson::ondemand;

constexpr int kDeepest = 200;

template <class T>
T& At(void* p) {
    return *static_cast<T*>(p);
}

template <class T>
const T& At(const void* p) {
    return *static_cast<const T*>(p);
}

const void* Member(const void* record, const Field& field) { return static_cast<const char*>(record) + field.Offset; }
void* Member(void* record, const Field& field) { return static_cast<char*>(record) + field.Offset; }

std::int64_t Signed(const Shape& shape, const void* value) {
    switch (shape.Size) {
        case 1: return At<std::int8_t>(value);
        case 2: return At<std::int16_t>(value);
        case 4: return At<std::int32_t>(value);
        default: return At<std::int64_t>(value);
    }
}

std::uint64_t Unsigned(const Shape& shape, const void* value) {
    switch (shape.Size) {
        case 1: return At<std::uint8_t>(value);
        case 2: return At<std::uint16_t>(value);
        case 4: return At<std::uint32_t>(value);
        default: return At<std::uint64_t>(value);
    }
}

// Order counts, and every bit of both.
std::uint64_t Mix(std::uint64_t seed, std::uint64_t value) {
    const auto product = static_cast<unsigned __int128>(seed ^ 0x9E3779B97F4A7C15u) * (value ^ 0xD6E8FEB86659FD93u);
    return std::uint64_t(product) ^ std::uint64_t(product >> 64) ^ seed;
}

template <class T, class Number>
bool Put(void* value, Number number) {
    if (!std::in_range<T>(number)) return false;
    At<T>(value) = static_cast<T>(number);
    return true;
}

class Reader {
 public:
    Reader(od::document& document, bool kept) : _document(document), _kept(kept) {}

    bool Read(od::value value, const Shape& shape, void* target, int depth) {
        if (depth > kDeepest) return Fail("nested too deeply");
        if (shape.Is != Kind::Raw) {
            od::json_type type;
            if (!Good(value.type().get(type))) return false;
            if (type == od::json_type::null) {
                bool none = false;
                if (!Good(value.is_null().get(none)) || !none) return Fail("not a value");
                if (shape.Is == Kind::Maybe && !shape.Own) shape.Clear(target);
                return true;
            }
        }
        switch (shape.Is) {
            case Kind::Bool: return Good(value.get_bool().get(At<bool>(target)), "not true or false");
            case Kind::Signed: return ReadSigned(value, shape, target);
            case Kind::Unsigned: return ReadUnsigned(value, shape, target);
            case Kind::Float: {
                double number = 0;
                if (!Good(value.get_double().get(number), "not a number")) return false;
                if (shape.Size == sizeof(float))
                    At<float>(target) = static_cast<float>(number);
                else
                    At<double>(target) = number;
                return true;
            }
            case Kind::Text: {
                std::string_view text;
                if (!ReadText(value, text)) return false;
                At<std::string>(target).assign(text);
                return true;
            }
            case Kind::View: return ReadView(value, At<std::string_view>(target));
            case Kind::Choice: return ReadChoice(value, shape, target);
            case Kind::Raw: return ReadRaw(value, At<RawJson>(target).Text, depth);
            case Kind::Maybe: return Read(value, *shape.Inner, shape.Add(target, {}), depth);
            case Kind::List: return ReadList(value, shape, target, depth);
            case Kind::Map: return ReadMap(value, shape, target, depth);
            case Kind::Record: return ReadRecord(value, shape, target, depth);
        }
        return false;
    }

    std::string Error() const { return _path.empty() ? _error : _path + ": " + _error; }

 private:
    bool Fail(std::string_view error) {
        if (_error.empty()) _error = error;
        return false;
    }

    bool Good(simdjson::error_code code, const char* expected = nullptr) {
        if (code == simdjson::SUCCESS) return true;
        return Fail(expected && (code == simdjson::INCORRECT_TYPE || code == simdjson::NUMBER_ERROR)
                        ? expected
                        : simdjson::error_message(code));
    }

    bool Within(std::string_view key) {
        const bool dot = !_path.empty() && _path[0] != '[';
        _path.insert(0, std::string(key) + (dot ? "." : ""));
        return false;
    }

    // A whole number may also be written with a fraction of zero or an exponent.
    bool ReadSigned(od::value& value, const Shape& shape, void* target) {
        std::int64_t number = 0;
        if (value.get_int64().get(number) != simdjson::SUCCESS) {
            double wide = 0;
            if (!Good(value.get_double().get(wide), "not a whole number")) return false;
            if (!(std::abs(wide) < 0x1p63) || wide != std::trunc(wide)) return Fail("not a whole number in range");
            number = static_cast<std::int64_t>(wide);
        }
        const bool fits = shape.Size == 1   ? Put<std::int8_t>(target, number)
                          : shape.Size == 2 ? Put<std::int16_t>(target, number)
                          : shape.Size == 4 ? Put<std::int32_t>(target, number)
                                            : Put<std::int64_t>(target, number);
        return fits || Fail("number out of range");
    }

    bool ReadUnsigned(od::value& value, const Shape& shape, void* target) {
        std::uint64_t number = 0;
        if (value.get_uint64().get(number) != simdjson::SUCCESS) {
            double wide = 0;
            if (!Good(value.get_double().get(wide), "not a whole number")) return false;
            if (!(wide >= 0 && wide < 0x1p64) || wide != std::trunc(wide)) return Fail("not a whole number in range");
            number = static_cast<std::uint64_t>(wide);
        }
        const bool fits = shape.Size == 1   ? Put<std::uint8_t>(target, number)
                          : shape.Size == 2 ? Put<std::uint16_t>(target, number)
                          : shape.Size == 4 ? Put<std::uint32_t>(target, number)
                                            : Put<std::uint64_t>(target, number);
        return fits || Fail("number out of range");
    }

    // Without an escape in it, a text is taken from where it stands. A number or a flag counts as a text.
    bool ReadText(od::value& value, std::string_view& text) {
        std::string_view token = value.raw_json_token();
        while (!token.empty() && (token.back() == ' ' || token.back() == '\n' || token.back() == '\r' || token.back() == '\t'))
            token.remove_suffix(1);
        if (token.size() < 2 || token[0] != '"') {
            text = token;
            return !token.empty() && token[0] != '{' && token[0] != '[' ? Skip(value, 0) : Fail("not a text");
        }
        text = token.substr(1, token.size() - 2);
        if (std::memchr(text.data(), '\\', text.size())) return Good(value.get_string().get(text));
        return Good(value.get_raw_json_string().error());
    }

    bool ReadView(od::value& value, std::string_view& text) {
        Assert(_kept, "views are only read from a text that is kept");
        char* place = const_cast<char*>(static_cast<std::string_view>(value.raw_json_token()).data()) + 1;
        if (!ReadText(value, text)) return false;
        if (text.data() == place || text.data() == place - 1) return true;
        std::memcpy(place, text.data(), text.size());  // an unescaped text is never longer
        text = {place, text.size()};
        return true;
    }

    bool ReadChoice(od::value& value, const Shape& shape, void* target) {
        std::string_view text;
        if (!Good(value.get_string().get(text), "not a text")) return false;
        const auto names = shape.Choices();
        for (std::size_t i = 0; i < names.size(); ++i) {
            if (names[i] != text) continue;
            std::memset(target, 0, shape.Size);
            std::memcpy(target, &i, std::min<std::size_t>(shape.Size, sizeof i));
            return true;
        }
        return Fail("unknown name '" + std::string(text) + "'");
    }

    // Whoever walks over shared records expects that there are some.
    bool IsMissing(od::value& value, const Shape& shape) {
        od::json_type type;
        bool none = false;
        return shape.Own && value.type().get(type) == simdjson::SUCCESS && type == od::json_type::null &&
               value.is_null().get(none) == simdjson::SUCCESS && none;
    }

    bool ReadList(od::value& value, const Shape& shape, void* target, int depth) {
        od::array array;
        if (!Good(value.get_array().get(array), "not a list")) return false;
        shape.Clear(target);
        int index = 0;
        for (auto item : array) {
            od::value element;
            if (!Good(std::move(item).get(element))) return false;
            if (IsMissing(element, *shape.Inner)) continue;
            if (!Read(element, *shape.Inner, shape.Add(target, {}), depth + 1)) return Within("[" + std::to_string(index) + "]");
            ++index;
        }
        return true;
    }

    bool ReadMap(od::value& value, const Shape& shape, void* target, int depth) {
        od::object object;
        if (!Good(value.get_object().get(object), "not an object")) return false;
        shape.Clear(target);
        for (auto item : object) {
            od::field field;
            std::string_view key;
            if (!Good(std::move(item).get(field)) || !Good(field.unescaped_key().get(key))) return false;
            if (IsMissing(field.value(), *shape.Inner)) continue;
            void* element = shape.Add(target, key);
            if (!element) return Fail("'" + std::string(key) + "' is not a whole number");
            if (!Read(field.value(), *shape.Inner, element, depth + 1)) return Within(std::string(key));
        }
        return true;
    }

    // Keys mostly come in the order in which the record lists its members, so the search starts after the last one found.
    bool ReadRecord(od::value& value, const Shape& shape, void* target, int depth) {
        od::object object;
        if (!Good(value.get_object().get(object), "not an object")) return false;
        const FieldList& fields = shape.Members();
        std::size_t next = 0;
        for (auto item : object) {
            od::field field;
            if (!Good(std::move(item).get(field))) return false;
            const char* raw = field.key().raw();
            const char* end = raw;
            while (*end != '"' && *end != '\\') ++end;
            std::string_view key(raw, end - raw);
            if (*end == '\\' && !Good(field.unescaped_key().get(key))) return false;
            const Field* found = nullptr;
            for (std::size_t i = 0; i < fields.size() && !found; ++i) {
                const std::size_t at = next + i < fields.size() ? next + i : next + i - fields.size();
                if (fields[at].Key == key) found = &fields[next = at];
            }
            if (!found) {
                if (!Skip(field.value(), depth + 1)) return false;
                continue;
            }
            ++next;
            if (!Read(field.value(), *found->Type, Member(target, *found), depth + 1)) return Within(found->Key);
        }
        return true;
    }

    // Walks over a value, so that a fault in it is noticed.
    bool Skip(od::value value, int depth) {
        if (depth > kDeepest) return Fail("nested too deeply");
        od::json_type type;
        if (!Good(value.type().get(type))) return false;
        switch (type) {
            case od::json_type::array: {
                od::array array;
                if (!Good(value.get_array().get(array))) return false;
                for (auto item : array) {
                    od::value element;
                    if (!Good(std::move(item).get(element)) || !Skip(element, depth + 1)) return false;
                }
                return true;
            }
            case od::json_type::object: {
                od::object object;
                if (!Good(value.get_object().get(object))) return false;
                for (auto item : object) {
                    od::field field;
                    std::string_view key;
                    if (!Good(std::move(item).get(field)) || !Good(field.unescaped_key().get(key))) return false;
                    if (!Skip(field.value(), depth + 1)) return false;
                }
                return true;
            }
            case od::json_type::string: return Good(value.get_string().error());
            case od::json_type::number: return Good(value.get_double().error());
            case od::json_type::boolean: return Good(value.get_bool().error());
            case od::json_type::null: {
                bool none = false;
                return Good(value.is_null().get(none)) && (none || Fail("not a value"));
            }
        }
        return Fail("not a value");
    }

    bool ReadRaw(od::value& value, std::string& text, int depth) {
        const char* begin = nullptr;
        const char* end = nullptr;
        if (!Good(value.current_location().get(begin)) || !Skip(value, depth)) return false;
        if (!Good(_document.current_location().get(end))) return false;
        while (end > begin && std::strchr(" \t\r\n", end[-1])) --end;
        text.assign(begin, end);
        if (text == "null") text.clear();
        return true;
    }

    od::document& _document;
    const bool _kept;
    std::string _error;
    std::string _path;
};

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
    Writer(std::string& out, int indent) : _out(out), _indent(indent) {}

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
                    const bool none = HoldsNone(*field.Type, member);
                    if (none && !shape.Members().Nulls) continue;
                    Key(field.Key);
                    if (none)
                        _out += "null";
                    else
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
        _out += _indent < 0 ? ":" : ": ";
    }

    void Begin(char bracket) {
        _out += bracket;
        _first = true;
        if (_indent >= 0) ++_indent;
    }

    void Next() {
        if (!_first) _out += ',';
        _first = false;
        NewLine();
    }

    void End(char bracket) {
        if (_indent >= 0) --_indent;
        if (!_first) NewLine();
        _first = false;
        _out += bracket;
    }

    void NewLine() {
        if (_indent >= 0) _out.append(1, '\n').append(_indent * 2, ' ');
    }

    std::string& _out;
    int _indent;
    bool _first = true;
};

class Comparer {
 public:
    explicit Comparer(const OnDifference* tell) : _tell(tell) {}

    bool Compare(const Shape& shape, const void* left, const void* right) {
        switch (shape.Is) {
            case Kind::Record: {
                bool equal = true;
                for (const Field& field : shape.Members()) {
                    equal &=
                        Inside(_path.empty() ? "" : ".", field.Key, "", *field.Type, Member(left, field), Member(right, field));
                    if (!equal && !_tell) return false;
                }
                return equal;
            }
            case Kind::Maybe:
            case Kind::List: {
                const auto a = shape.List(left), b = shape.List(right);
                if (shape.Is == Kind::Maybe) return (!a.Count && !b.Count) || Inside("", "", "", *shape.Inner, a.First, b.First);
                bool equal = a.Count == b.Count;
                if (!equal && !_tell) return false;
                for (std::size_t i = 0; i < std::max(a.Count, b.Count); ++i) {
                    const std::size_t at = i * shape.Inner->Size;
                    equal &= Inside("[", std::to_string(i), "]", *shape.Inner,
                                    i < a.Count ? static_cast<const char*>(a.First) + at : nullptr,
                                    i < b.Count ? static_cast<const char*>(b.First) + at : nullptr);
                    if (!equal && !_tell) return false;
                }
                return equal;
            }
            case Kind::Map: {
                struct Context {
                    Comparer& comparer;
                    const Shape& shape;
                    const void* other;
                    bool equal = true;
                } context{*this, shape, right};
                shape.Each(left, &context, [](void* c, std::string_view key, const void* element) {
                    auto& [comparer, map, other, equal] = *static_cast<Context*>(c);
                    if (equal || comparer._tell)
                        equal &= comparer.Inside(comparer._path.empty() ? "" : ".", key, "", *map.Inner, element,
                                                 map.Find(other, key));
                });
                context.other = left;
                shape.Each(right, &context, [](void* c, std::string_view key, const void* element) {
                    auto& [comparer, map, other, equal] = *static_cast<Context*>(c);
                    if ((equal || comparer._tell) && !map.Find(other, key))
                        equal &= comparer.Inside(comparer._path.empty() ? "" : ".", key, "", *map.Inner, nullptr, element);
                });
                return context.equal;
            }
            case Kind::Text: return At<std::string>(left) == At<std::string>(right) || Differ(shape, left, right);
            case Kind::View: return At<std::string_view>(left) == At<std::string_view>(right) || Differ(shape, left, right);
            case Kind::Raw: return At<RawJson>(left) == At<RawJson>(right) || Differ(shape, left, right);
            case Kind::Float:
                if (shape.Size == sizeof(float)) return At<float>(left) == At<float>(right) || Differ(shape, left, right);
                return At<double>(left) == At<double>(right) || Differ(shape, left, right);
            default: return std::memcmp(left, right, shape.Size) == 0 || Differ(shape, left, right);
        }
    }

 private:
    bool Inside(std::string_view before, std::string_view name, std::string_view after, const Shape& shape, const void* left,
                const void* right) {
        const std::size_t length = _path.size();
        if (_tell) _path.append(before).append(name).append(after);
        const bool equal = left && right ? Compare(shape, left, right) : Differ(shape, left, right);
        _path.resize(length);
        return equal;
    }

    bool Differ(const Shape& shape, const void* left, const void* right) {
        if (!_tell) return false;
        std::string a, b;
        if (left) Writer(a, -1).Write(shape, left);
        if (right) Writer(b, -1).Write(shape, right);
        (*_tell)(_path, a, b);
        return false;
    }

    const OnDifference* _tell;
    std::string _path;
};

bool ReadDocument(od::parser& parser, std::string_view padded, std::size_t length, const Shape& shape, void* value, bool wrapped,
                  bool kept, std::string* error) {
    const auto complain = [error](std::string text) {
        if (error) *error = std::move(text);
        return false;
    };
    od::document document;
    if (const auto code = parser.iterate(padded.data(), length, padded.size()).get(document))
        return complain(simdjson::error_message(code));
    od::value root;
    if (wrapped) {
        od::array array;
        if (const auto code = document.get_array().get(array)) return complain(simdjson::error_message(code));
        auto first = array.begin();
        if (first.error() || first == array.end()) return complain("no value");
        if (const auto code = (*first).get(root)) return complain(simdjson::error_message(code));
        Reader reader(document, kept);
        if (!reader.Read(root, shape, value, 0)) return complain(reader.Error());
        if (++first != array.end()) return complain("more than one value");
    } else {
        if (const auto code = document.get_value().get(root)) return complain(simdjson::error_message(code));
        Reader reader(document, kept);
        if (!reader.Read(root, shape, value, 0)) return complain(reader.Error());
    }
    if (document.current_location().error() != simdjson::OUT_OF_BOUNDS) return complain("text after the end");
    return true;
}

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
    if (text.empty() || code != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

std::optional<std::string> RawJson::AsText() const {
    std::string text;
    if (!Text.starts_with('"') || !FromJson(Text, text)) return {};
    return text;
}

namespace Json {

bool Read(std::string_view text, const Shape& shape, void* value, std::string* error) {
    // The parser and its buffer are kept for the many small texts; a large one takes its memory with it.
    constexpr std::size_t kKept = 1 << 14;
    thread_local od::parser keptParser;
    thread_local std::string keptBuffer;
    od::parser freshParser;
    std::string freshBuffer;
    const bool large = text.size() > kKept;
    std::string& buffer = large ? freshBuffer : keptBuffer;

    const std::size_t start = text.find_first_not_of(" \t\r\n");
    const bool wrapped = start != text.npos && text[start] != '{' && text[start] != '[';
    buffer.clear();
    buffer.reserve(text.size() + 2 + simdjson::SIMDJSON_PADDING);
    if (wrapped) buffer += '[';
    buffer += text;
    if (wrapped) buffer += ']';
    const std::size_t length = buffer.size();
    buffer.append(simdjson::SIMDJSON_PADDING, ' ');
    return ReadDocument(large ? freshParser : keptParser, buffer, length, shape, value, wrapped, false, error);
}

bool ReadKept(std::string& text, const Shape& shape, void* value, std::string* error) {
    od::parser parser;
    const std::size_t length = text.size();
    text.append(simdjson::SIMDJSON_PADDING, ' ');
    return ReadDocument(parser, text, length, shape, value, false, true, error);
}

void Write(std::string& out, const Shape& shape, const void* value, int indent) { Writer(out, indent).Write(shape, value); }

void Unshare(const Shape& shape, void* value) {
    switch (shape.Is) {
        case Kind::Record:
            for (const Field& field : shape.Members()) Unshare(*field.Type, Member(value, field));
            return;
        case Kind::Maybe:
            if (shape.Own) shape.Own(value);
            [[fallthrough]];
        case Kind::List: {
            if (shape.Inner->Is <= Kind::Choice) return;
            const auto items = shape.List(value);
            for (std::size_t i = 0; i < items.Count; ++i)
                Unshare(*shape.Inner, const_cast<char*>(static_cast<const char*>(items.First)) + i * shape.Inner->Size);
            return;
        }
        case Kind::Map:
            if (shape.Inner->Is <= Kind::Choice) return;
            return shape.Each(value, const_cast<Shape*>(shape.Inner), [](void* inner, std::string_view, const void* element) {
                Unshare(*static_cast<const Shape*>(inner), const_cast<void*>(element));
            });
        default: return;
    }
}

bool Compare(const Shape& shape, const void* left, const void* right, const OnDifference* tell) {
    return Comparer(tell).Compare(shape, left, right);
}

std::uint64_t Hash(const Shape& shape, const void* value, std::uint64_t seed) {
    const auto text = [seed](std::string_view letters) { return Mix(seed, std::hash<std::string_view>()(letters)); };
    switch (shape.Is) {
        case Kind::Record:
            for (const Field& field : shape.Members()) seed = Hash(*field.Type, Member(value, field), seed);
            return seed;
        case Kind::Maybe:
        case Kind::List: {
            const auto items = shape.List(value);
            seed = Mix(seed, items.Count);
            for (std::size_t i = 0; i < items.Count; ++i)
                seed = Hash(*shape.Inner, static_cast<const char*>(items.First) + i * shape.Inner->Size, seed);
            return seed;
        }
        case Kind::Map: {
            struct Context {
                const Shape& inner;
                std::uint64_t seed;
            } context{*shape.Inner, Mix(seed, 1)};
            shape.Each(value, &context, [](void* c, std::string_view key, const void* element) {
                auto& [inner, all] = *static_cast<Context*>(c);
                all = Hash(inner, element, Mix(all, std::hash<std::string_view>()(key)));
            });
            return Mix(context.seed, 2);
        }
        case Kind::Text: return text(At<std::string>(value));
        case Kind::View: return text(At<std::string_view>(value));
        case Kind::Raw: return text(At<RawJson>(value).Text);
        default: return Mix(seed, Unsigned(shape, value));  // by their bytes
    }
}

std::string FirstDifference(const Shape& shape, const void* left, const void* right) {
    if (Compare(shape, left, right, nullptr)) return {};
    std::string first;
    const OnDifference keepFirst = [&first](const std::string& path, const std::string& a, const std::string& b) {
        if (first.empty()) first = path + ": " + (a.empty() ? "none" : a) + ", not " + (b.empty() ? "none" : b);
    };
    Compare(shape, left, right, &keepFirst);
    return first;
}

std::string Quote(std::string_view text) {
    std::string out;
    WriteText(out, text);
    return out;
}

}  // namespace Json
