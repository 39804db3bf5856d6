#include "base/Fault.h"
#include "base/Json.h"
#include "base/Values.h"

// Turns off simdjson's internal checks, which are slow.
#define NDEBUG
#include <simdjson.h>

#include <algorithm>
#include <cstring>

// Reading JSON into records.

namespace {

using namespace Values;
using Kind = Shape::Kind;
namespace od = simdjson::ondemand;

constexpr int kDeepest = 200;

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

    // Also accepts integers that are written like 5.0 or 5e3.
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

    // A text without escapes isn't copied: `text` points into the document. Numbers, true and false are also accepted as texts.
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
        std::memcpy(place, text.data(), text.size());  // it fits: unescaping never makes a text longer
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

    // Whether it is a null in a list or map of shared_ptr. These are left out, so that loops over records needn't check for
    // null.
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

    // Keys are usually in the same order as the record's members, so the search starts after the last member found.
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

    // Skips a value, but checks that it is valid JSON.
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

bool ReadDocument(od::parser& parser, std::string_view padded, std::size_t length, const Shape& shape, void* value, bool wrapped,
                  bool kept, std::string* error) {
    const auto complain = [error](std::string text) {
        if (error) *error = std::move(text);
        return false;
    };
    od::document document;
    const auto complainOf = [&](const Reader& reader) {
        const char* place = nullptr;
        // Only files written by people have several lines.
        const bool hasLines = padded.substr(0, length).find('\n') != padded.npos;
        if (!hasLines || document.current_location().get(place) != simdjson::SUCCESS) return complain(reader.Error());
        return complain(reader.Error() + ", near line " + std::to_string(1 + std::count(padded.data(), place, '\n')));
    };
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
        if (!reader.Read(root, shape, value, 0)) return complainOf(reader);
        if (++first != array.end()) return complain("more than one value");
    } else {
        if (const auto code = document.get_value().get(root)) return complain(simdjson::error_message(code));
        Reader reader(document, kept);
        if (!reader.Read(root, shape, value, 0)) return complainOf(reader);
    }
    if (document.current_location().error() != simdjson::OUT_OF_BOUNDS) return complain("text after the end");
    return true;
}

}  // namespace

namespace Json {

bool Read(std::string_view text, const Shape& shape, void* value, std::string* error) {
    // Small texts reuse one parser and buffer for each thread. Large texts get new ones, so that their memory is released.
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

}  // namespace Json
