#pragma once

#include <array>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "game/services/Resources.h"

// An amount that is being reported.
struct ReportedAmount {
    ActionType Type;
    ActionGroup Group;
    ActionName Name;
    const Net::AuthResponse::Consum& Amount;
    const Net::Static::ProductData& Product;  // of the amount
    const ResourceDetails& Details;

    bool IsGain() const { return Type == ActionType::get; }
};

// Up to four enumerators; none means all.
template <class E>
struct AnyOf {
    std::array<E, 4> Values{};
    std::size_t Count = 0;

    constexpr AnyOf() = default;
    constexpr AnyOf(E one) : Values{one}, Count(1) {}
    constexpr AnyOf(std::initializer_list<E> list) {
        for (const E one : list) Values[Count++] = one;
    }
    constexpr const E* begin() const { return Values.data(); }
    constexpr const E* end() const { return Values.data() + Count; }
    constexpr bool Has(E value) const {
        for (std::size_t i = 0; i < Count; ++i)
            if (Values[i] == value) return true;
        return Count == 0;
    }
};

// An attribute of an event: a fixed text, or one that a function reads. If the function returns nothing, the attribute is left
// out.
struct ReportedAttribute {
    using Reader = std::optional<std::string> (*)(const ReportedAmount&);

    std::string_view Key, Text;
    Reader Read = nullptr;

    constexpr ReportedAttribute() = default;
    constexpr ReportedAttribute(const char* key, const char* text) : Key(key), Text(text) {}
    constexpr ReportedAttribute(const char* key, Reader read) : Key(key), Read(read) {}
};

// How one way of getting or spending something is reported.
struct ResourceCase {
    bool IsGain;
    AnyOf<ActionGroup> Groups;
    AnyOf<ActionName> Names;
    // The goods that are reported, one letter for each kind: G coins, D rubies, S special goods, T tickets, B buffs. A letter
    // with an asterisk reports goods of all kinds as that kind: "G*" as if they were coins.
    const char* Kinds;
    ReportedAttribute Attributes[6] = {};
    bool (*When)(const ReportedAmount&) = nullptr;  // the row counts only if this returns true
};

std::span<const ResourceCase> ResourceCases();
