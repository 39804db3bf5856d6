#pragma once

#include <string_view>

#include "base/Fields.h"

// Limits the numbers in JSON from outside, because a loop up to a huge number would never end. A number outside the range for
// its member is replaced by the nearest allowed one. A warning in the log names its place, such as "buildDatas[3].width".
namespace Bounds {

void Keep(const Shape& shape, void* value, std::string_view name);

template <class Record>
void Keep(Record& record, std::string_view name = {}) {
    Keep(kShape<Record>, &record, name);
}

}  // namespace Bounds
