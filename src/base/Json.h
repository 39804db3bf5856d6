#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Fields.h"

// Reads a record, a list, a map or a single value. Unknown keys are ignored; a missing key and null leave a member as its
// constructor made it (null empties an optional); lists and maps of shared_ptr leave nulls out. On trouble the result is false,
// `error` names the place, and `value` is partly read.
template <class T>
bool FromJson(std::string_view text, T& value, std::string* error = nullptr);

// The same for records whose texts are string_views: they point into `text`, which changes and must outlive the record.
template <class T>
bool ReadKept(std::string& text, T& value, std::string* error = nullptr);

// Members that hold none (an empty text, an optional or shared_ptr without a value) are left out.
template <class T>
std::string ToJson(const T& value);

// The same with all members, as a server may expect them of a request: an empty text as such, and null for what has no value.
template <class T>
std::string ToWholeJson(const T& value);

// A copy that shares nothing with the original.
template <class T>
T Clone(const T& value);

template <class T>
bool Equal(const T& left, const T& right);

// The first member that differs, as "slots[3].pid: "wheat", not "corn""; empty when all are equal.
template <class T>
std::string Difference(const T& left, const T& right);

// Tells every difference: path ("slots[3].pid") and both values as JSON ("" for none).
using OnDifference = std::function<void(const std::string& path, const std::string& left, const std::string& right)>;
template <class T>
void ForEachDifference(const T& left, const T& right, const OnDifference& tell);

template <class T>
std::uint64_t HashOf(const T& value);

namespace Json {

bool Read(std::string_view text, const Shape& shape, void* value, std::string* error);
bool ReadKept(std::string& text, const Shape& shape, void* value, std::string* error);
void Write(std::string& out, const Shape& shape, const void* value, bool whole = false);
void Unshare(const Shape& shape, void* value);
bool Compare(const Shape& shape, const void* left, const void* right, const OnDifference* tell);
std::string FirstDifference(const Shape& shape, const void* left, const void* right);
// Equal values have the same hash, others practically never. For comparing within one run of a program, not for keeping.
std::uint64_t Hash(const Shape& shape, const void* value, std::uint64_t seed = 0);

// A text as a JSON text, with its quotes.
std::string Quote(std::string_view text);

}  // namespace Json

template <class T>
bool FromJson(std::string_view text, T& value, std::string* error) {
    return Json::Read(text, kShape<T>, &value, error);
}

template <class T>
bool ReadKept(std::string& text, T& value, std::string* error) {
    return Json::ReadKept(text, kShape<T>, &value, error);
}

template <class T>
std::string ToJson(const T& value) {
    std::string out;
    Json::Write(out, kShape<T>, &value);
    return out;
}

template <class T>
std::string ToWholeJson(const T& value) {
    std::string out;
    Json::Write(out, kShape<T>, &value, true);
    return out;
}

template <class T>
T Clone(const T& value) {
    T copy = value;
    Json::Unshare(kShape<T>, &copy);
    return copy;
}

template <class T>
bool Equal(const T& left, const T& right) {
    return Json::Compare(kShape<T>, &left, &right, nullptr);
}

template <class T>
std::string Difference(const T& left, const T& right) {
    return Json::FirstDifference(kShape<T>, &left, &right);
}

template <class T>
void ForEachDifference(const T& left, const T& right, const OnDifference& tell) {
    Json::Compare(kShape<T>, &left, &right, &tell);
}

template <class T>
std::uint64_t HashOf(const T& value) {
    return Json::Hash(kShape<T>, &value);
}
