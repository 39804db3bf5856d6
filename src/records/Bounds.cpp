#include "records/Bounds.h"

#include <algorithm>
#include <cstdint>
#include <string>

#include "base/Log.h"
#include "base/Values.h"

namespace Bounds {

namespace {

using namespace Values;
using Kind = Shape::Kind;

struct Bound {
    std::string_view Member;
    double Least, Most;
};
constexpr Bound kUsual{{}, -1e11, 1e11};  // large enough for times, and sums can't overflow
constexpr Bound kIds{{}, -1e19, 1e19};    // any number: ids are never added up
// tools/content/check.py also reads this table.
constexpr Bound kBounds[] = {
    {"indexId", -9e18, 9e18},  // the last id: the next ones must fit, too
    {"width", 0, 110},         // the size of the map
    {"height", 0, 110},       {"x", -1000, 1000},  {"y", -1000, 1000},     {"amount", -1e9, 1e9},         {"min", -1e9, 1e9},
    {"max", -1e9, 1e9},       {"level", -1, 1000}, {"startSlots", 0, 100}, {"startFriendsSlots", 0, 100},
};

bool IsId(std::string_view member) { return member.ends_with("id") || member.ends_with("Id") || member == "seq"; }

const Bound& BoundOf(std::string_view member) {
    const auto found = std::ranges::find(kBounds, member, &Bound::Member);
    return found != std::end(kBounds) ? *found : IsId(member) ? kIds : kUsual;
}

// The path to a value in the document, for the warning.
struct Place {
    const Place* Around;
    std::string_view Name;
    std::size_t Index = 0;  // for elements of lists, which have no name

    std::string Path() const {
        if (!Around) return std::string(Name);
        const std::string path = Around->Path();
        if (Name.empty()) return path + "[" + std::to_string(Index) + "]";
        return path.empty() ? std::string(Name) : path + "." + std::string(Name);
    }
};

class Keeper {
 public:
    void Keep(const Shape& shape, void* value, const Place& place, const Bound& bound) {
        switch (shape.Is) {
            case Kind::Record:
                for (const Field& field : shape.Members())
                    if (HasNumbers(*field.Type)) Keep(*field.Type, Member(value, field), {&place, field.Key}, BoundOf(field.Key));
                return;
            case Kind::Maybe:
            case Kind::List: {
                if (!HasNumbers(*shape.Inner)) return;
                const auto items = shape.List(value);
                char* item = const_cast<char*>(static_cast<const char*>(items.First));
                for (std::size_t i = 0; i < items.Count; ++i, item += shape.Inner->Size)
                    Keep(*shape.Inner, item, shape.Is == Kind::List ? Place{&place, {}, i} : place, bound);
                return;
            }
            case Kind::Map: {
                struct Context {
                    Keeper& keeper;
                    const Shape& inner;
                    const Place& place;
                    const Bound& bound;
                } context{*this, *shape.Inner, place, bound};
                return shape.Each(value, &context, [](void* c, std::string_view key, const void* element) {
                    const auto& [keeper, inner, place, bound] = *static_cast<Context*>(c);
                    keeper.Keep(inner, const_cast<void*>(element), {&place, key}, bound);
                });
            }
            case Kind::Signed:
                if (shape.Size == sizeof(std::int64_t)) Nearest(At<std::int64_t>(value), place, bound);
                if (shape.Size == sizeof(std::int32_t)) Nearest(At<std::int32_t>(value), place, bound);
                return;
            case Kind::Float:
                return shape.Size == sizeof(float) ? Nearest(At<float>(value), place, bound)
                                                   : Nearest(At<double>(value), place, bound);
            default: return;
        }
    }

 private:
    static bool HasNumbers(const Shape& shape) {
        return shape.Is >= Kind::List || shape.Is == Kind::Signed || shape.Is == Kind::Float;
    }

    template <class Number>
    void Nearest(Number& number, const Place& place, const Bound& bound) {
        if (number >= bound.Least && number <= bound.Most) return;
        const auto nearest = static_cast<Number>(std::clamp(double(number), bound.Least, bound.Most));
        if (++_told <= kTold)
            LogLine(LogLevel::Warning,
                    place.Path() + " is " + std::to_string(number) + ", out of range; using " + std::to_string(nearest));
        number = nearest;
    }

    static constexpr int kTold = 20;  // a document may contain millions of bad numbers
    int _told = 0;
};

}  // namespace

void Keep(const Shape& shape, void* value, std::string_view name) { Keeper().Keep(shape, value, {nullptr, name}, kUsual); }

}  // namespace Bounds
