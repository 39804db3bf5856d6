#pragma once

#include <cstdint>

#include "base/Fields.h"

// Access to values by their Shape, for the functions in Json.h.
namespace Values {

template <class T>
T& At(void* p) {
    return *static_cast<T*>(p);
}

template <class T>
const T& At(const void* p) {
    return *static_cast<const T*>(p);
}

inline const void* Member(const void* record, const Field& field) { return static_cast<const char*>(record) + field.Offset; }
inline void* Member(void* record, const Field& field) { return static_cast<char*>(record) + field.Offset; }

inline std::int64_t Signed(const Shape& shape, const void* value) {
    switch (shape.Size) {
        case 1: return At<std::int8_t>(value);
        case 2: return At<std::int16_t>(value);
        case 4: return At<std::int32_t>(value);
        default: return At<std::int64_t>(value);
    }
}

inline std::uint64_t Unsigned(const Shape& shape, const void* value) {
    switch (shape.Size) {
        case 1: return At<std::uint8_t>(value);
        case 2: return At<std::uint16_t>(value);
        case 4: return At<std::uint32_t>(value);
        default: return At<std::uint64_t>(value);
    }
}

}  // namespace Values
