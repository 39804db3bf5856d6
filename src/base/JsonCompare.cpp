#include <cstring>

#include "base/Json.h"
#include "base/Values.h"

// Comparing, deep-copying and hashing records.

namespace {

using namespace Values;
using Kind = Shape::Kind;

// Combines two hashes. The result depends on their order.
std::uint64_t Mix(std::uint64_t seed, std::uint64_t value) {
    const auto product = static_cast<unsigned __int128>(seed ^ 0x9E3779B97F4A7C15u) * (value ^ 0xD6E8FEB86659FD93u);
    return std::uint64_t(product) ^ std::uint64_t(product >> 64) ^ seed;
}

class Comparer {
 public:
    explicit Comparer(const OnDifference* tell) : _tell(tell) {}

    bool Compare(const Shape& shape, const void* left, const void* right) {
        switch (shape.Is) {
            case Kind::Record: {
                bool equal = true;
                for (const Field& field : shape.Members()) {
                    equal &= CompareChild(_path.empty() ? "" : ".", field.Key, "", *field.Type, Member(left, field),
                                          Member(right, field));
                    if (!equal && !_tell) return false;
                }
                return equal;
            }
            case Kind::Maybe:
            case Kind::List: {
                const auto a = shape.List(left), b = shape.List(right);
                if (shape.Is == Kind::Maybe)
                    return (!a.Count && !b.Count) || CompareChild("", "", "", *shape.Inner, a.First, b.First);
                bool equal = a.Count == b.Count;
                if (!equal && !_tell) return false;
                for (std::size_t i = 0; i < std::max(a.Count, b.Count); ++i) {
                    const std::size_t at = i * shape.Inner->Size;
                    equal &= CompareChild("[", std::to_string(i), "]", *shape.Inner,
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
                        equal &= comparer.CompareChild(comparer._path.empty() ? "" : ".", key, "", *map.Inner, element,
                                                       map.Find(other, key));
                });
                context.other = left;
                shape.Each(right, &context, [](void* c, std::string_view key, const void* element) {
                    auto& [comparer, map, other, equal] = *static_cast<Context*>(c);
                    if ((equal || comparer._tell) && !map.Find(other, key))
                        equal &= comparer.CompareChild(comparer._path.empty() ? "" : ".", key, "", *map.Inner, nullptr, element);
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
    bool CompareChild(std::string_view before, std::string_view name, std::string_view after, const Shape& shape,
                      const void* left, const void* right) {
        const std::size_t length = _path.size();
        if (_tell) _path.append(before).append(name).append(after);
        const bool equal = left && right ? Compare(shape, left, right) : Differ(shape, left, right);
        _path.resize(length);
        return equal;
    }

    bool Differ(const Shape& shape, const void* left, const void* right) {
        if (!_tell) return false;
        std::string a, b;
        if (left) Json::Write(a, shape, left);
        if (right) Json::Write(b, shape, right);
        (*_tell)(_path, a, b);
        return false;
    }

    const OnDifference* _tell;
    std::string _path;
};

}  // namespace

namespace Json {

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
        default: return Mix(seed, Unsigned(shape, value));  // numbers, as their bytes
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

}  // namespace Json
