#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/Boxed.h"
#include "base/RawJson.h"

// A record is a struct that lists its members once:
//
//     struct Consum {
//         std::string Type;
//         std::int64_t Amount = 0;
//         friend void Describe(auto& f, Consum& c) { f("type", c.Type)("amount", c.Amount); }
//     };
//
// Json.h reads, writes, compares and copies records by this list. Describe runs once for each type, on an empty record, so it
// must not depend on values. These types are possible for members:
// - bool, numbers, std::string, RawJson and other records;
// - std::string_view, but only with ReadKept;
// - enums: as numbers or, if there is a function `Names(E)`, as one of the texts that it returns;
// - vector, map, optional, shared_ptr and Boxed of these types.
// `auto& f` is a Fields, or another object that is called in the same way, like Fit in records/static/Static.cpp. Describe is a
// template so that it is compiled only in files that need the list.
//
// Every file that reads or writes a record compiles its list again. For a large record that many files use, declare `const
// FieldList& FieldsOf(const Large*)` in its header and define it in one .cpp, as records/Player.h does.
class Fields;

struct FieldList;

// Describes the type of a member for the functions in Json.h, which aren't templates. Functions that a kind doesn't need are
// null.
struct Shape {
    enum class Kind : std::uint8_t { Bool, Signed, Unsigned, Float, Text, View, Raw, Choice, List, Map, Maybe, Record };
    struct Items {
        const void* First = nullptr;
        std::size_t Count = 0;
    };
    using Visit = void (*)(void* context, std::string_view key, const void* value);

    Kind Is;
    std::uint32_t Size = 0;                                                 // of one object in bytes
    const Shape* Inner = nullptr;                                           // the type of the elements
    void (*Own)(void* self) = nullptr;                                      // for shared_ptr: replaces the element by a copy
    void* (*Add)(void* self, std::string_view key) = nullptr;               // adds an element; null when the key is invalid
    void (*Clear)(void* self) = nullptr;                                    // removes all elements
    Items (*List)(const void* self) = nullptr;                              // the elements of a List or a Maybe
    void (*Each)(const void* self, void* context, Visit visit) = nullptr;   // visits the elements of a Map
    const void* (*Find)(const void* self, std::string_view key) = nullptr;  // an element of a Map, or null
    std::span<const std::string_view> (*Choices)() = nullptr;
    const FieldList& (*Members)() = nullptr;
};

struct Field {
    std::string_view Key;
    std::size_t Offset;
    const Shape* Type;
};

struct FieldList : std::vector<Field> {};

template <class T>
struct ShapeOf {
    static const Shape Value;
};
template <class T>
inline constexpr const Shape& kShape = ShapeOf<T>::Value;

class Fields {
 public:
    template <class M>
    Fields& operator()(std::string_view key, M& member) {
        _list.push_back({key, static_cast<std::size_t>(reinterpret_cast<const char*>(&member) - _record), &kShape<M>});
        return *this;
    }

    template <class T>
    static const FieldList& Of() {
        if constexpr (requires(const T* record) { FieldsOf(record); })
            return FieldsOf(static_cast<const T*>(nullptr));
        else
            return List<T>();
    }
    // The members that Describe lists.
    template <class T>
    static const FieldList& List();

 private:
    explicit Fields(const void* record) : _record(static_cast<const char*>(record)) {}

    const char* _record;
    FieldList _list;
};

template <class T>
const FieldList& Fields::List() {
    static const FieldList list = [] {
        T record{};
        Fields f{&record};
        Describe(f, record);
        return std::move(f._list);
    }();
    return list;
}

namespace Shapes {

std::string KeyText(std::int64_t key);
std::optional<std::int64_t> KeyNumber(std::string_view text);

template <class T>
concept IsMap = requires {
    typename T::key_type;
    typename T::mapped_type;
};
template <class T>
concept IsList = requires(T t) {
    t.emplace_back();
    t.data();
} && !std::same_as<T, std::string>;
template <class T>
constexpr bool IsShared = false;
template <class T>
constexpr bool IsShared<std::shared_ptr<T>> = true;
template <class T>
constexpr bool IsMaybe = IsShared<T>;
template <class T>
constexpr bool IsMaybe<std::optional<T>> = true;
template <class T>
constexpr bool IsBoxed = false;
template <class T>
constexpr bool IsBoxed<Boxed<T>> = true;
template <class T>
concept IsChoice = std::is_enum_v<T> && requires(T t) { Names(t); };

template <class M>
std::optional<typename M::key_type> KeyOf(std::string_view text) {
    if constexpr (std::is_same_v<typename M::key_type, std::string>)
        return std::string(text);
    else if (const auto number = KeyNumber(text))
        return static_cast<typename M::key_type>(*number);
    return {};
}

template <class T>
constexpr Shape Make() {
    Shape s{};
    s.Size = sizeof(T);
    if constexpr (std::same_as<T, bool>)
        s.Is = Shape::Kind::Bool;
    else if constexpr (std::same_as<T, std::string>)
        s.Is = Shape::Kind::Text;
    else if constexpr (std::same_as<T, std::string_view>)
        s.Is = Shape::Kind::View;
    else if constexpr (std::same_as<T, RawJson>)
        s.Is = Shape::Kind::Raw;
    else if constexpr (std::is_floating_point_v<T>)
        s.Is = Shape::Kind::Float;
    else if constexpr (IsChoice<T>) {
        s.Is = Shape::Kind::Choice;
        s.Choices = [] { return std::span<const std::string_view>(Names(T{})); };
    } else if constexpr (std::is_enum_v<T>) {
        s.Is = std::is_signed_v<std::underlying_type_t<T>> ? Shape::Kind::Signed : Shape::Kind::Unsigned;
    } else if constexpr (std::is_integral_v<T>) {
        s.Is = std::is_signed_v<T> ? Shape::Kind::Signed : Shape::Kind::Unsigned;
    } else if constexpr (IsMap<T>) {
        s.Is = Shape::Kind::Map;
        s.Inner = &kShape<typename T::mapped_type>;
        s.Add = [](void* self, std::string_view text) -> void* {
            auto key = KeyOf<T>(text);
            if (!key) return nullptr;
            auto& value = (*static_cast<T*>(self))[std::move(*key)];
            value = {};
            return &value;
        };
        s.Clear = [](void* self) { static_cast<T*>(self)->clear(); };
        s.Each = [](const void* self, void* context, Shape::Visit visit) {
            for (const auto& [key, value] : *static_cast<const T*>(self)) {
                if constexpr (std::is_same_v<typename T::key_type, std::string>)
                    visit(context, key, &value);
                else
                    visit(context, KeyText(static_cast<std::int64_t>(key)), &value);
            }
        };
        s.Find = [](const void* self, std::string_view text) -> const void* {
            const auto key = KeyOf<T>(text);
            if (!key) return nullptr;
            const auto found = static_cast<const T*>(self)->find(*key);
            return found == static_cast<const T*>(self)->end() ? nullptr : &found->second;
        };
    } else if constexpr (IsBoxed<T>) {  // never empty; null in JSON leaves its value unchanged
        s.Is = Shape::Kind::Maybe;
        s.Inner = &kShape<std::remove_cvref_t<decltype(*std::declval<T&>())>>;
        s.Add = [](void* self, std::string_view) -> void* { return &**static_cast<T*>(self); };
        s.Clear = [](void*) {};
        s.List = [](const void* self) -> Shape::Items { return {&**static_cast<const T*>(self), 1}; };
    } else if constexpr (IsMaybe<T>) {
        using V = std::remove_cvref_t<decltype(*std::declval<T&>())>;
        s.Is = Shape::Kind::Maybe;
        if constexpr (IsShared<T>) {
            s.Own = [](void* self) {
                if (auto& value = *static_cast<T*>(self)) value = std::make_shared<V>(*value);
            };
        }
        s.Inner = &kShape<V>;
        s.Add = [](void* self, std::string_view) -> void* {
            if constexpr (IsShared<T>)
                return (*static_cast<T*>(self) = std::make_shared<V>()).get();
            else
                return &static_cast<T*>(self)->emplace();
        };
        s.Clear = [](void* self) { static_cast<T*>(self)->reset(); };
        s.List = [](const void* self) -> Shape::Items {
            const T& value = *static_cast<const T*>(self);
            return value ? Shape::Items{&*value, 1} : Shape::Items{};
        };
    } else if constexpr (IsList<T>) {
        s.Is = Shape::Kind::List;
        s.Inner = &kShape<typename T::value_type>;
        s.Add = [](void* self, std::string_view) -> void* { return &static_cast<T*>(self)->emplace_back(); };
        s.Clear = [](void* self) { static_cast<T*>(self)->clear(); };
        s.List = [](const void* self) -> Shape::Items {
            return {static_cast<const T*>(self)->data(), static_cast<const T*>(self)->size()};
        };
    } else {
        s.Is = Shape::Kind::Record;
        s.Members = &Fields::Of<T>;
    }
    return s;
}

}  // namespace Shapes

template <class T>
constinit const Shape ShapeOf<T>::Value = Shapes::Make<T>();
