#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Fields.h"

// Reads a record, a list, a map or a single value. Unknown keys are ignored. A missing key or null leaves a member unchanged,
// but null clears an optional. Nulls in lists and maps of shared_ptr are left out. On an error it returns false, `error`
// describes the error and its place, and `value` may be partly read.
template <class T>
bool FromJson(std::string_view text, T& value, std::string* error = nullptr);

// The same for records with string_views. They will point into `text`, which is modified and must outlive the record.
template <class T>
bool ReadKept(std::string& text, T& value, std::string* error = nullptr);

// Leaves out members without a value: empty texts, empty optionals and null shared_ptrs.
template <class T>
std::string ToJson(const T& value);

// Writes all members: empty texts as "", and other members without a value as null. Requests are written like this, because a
// server may expect all members.
template <class T>
std::string ToWholeJson(const T& value);

// A deep copy: shared_ptrs point to copies.
template <class T>
T Clone(const T& value);

template <class T>
bool Equal(const T& left, const T& right);

// Describes the first difference, for example `slots[3].pid: "wheat", not "corn"`. Empty when both are equal.
template <class T>
std::string Difference(const T& left, const T& right);

// Called for each difference with its path, such as "slots[3].pid", and both values as JSON ("" if there is none).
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
// Equal values have the same hash, and different ones practically never do. Don't store hashes: they are only comparable within
// one run of the program.
std::uint64_t Hash(const Shape& shape, const void* value, std::uint64_t seed = 0);

// Converts a text to a JSON string with quotes and escapes.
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
