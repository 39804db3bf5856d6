#pragma once

#include <string_view>

#include "base/Fields.h"

// What comes from outside may say anything, and whoever counts up to a number of it would never come to an end. A number that no
// table and no farm has becomes the nearest that they may have, with a warning that tells its place as "buildDatas[3].width".
namespace Bounds {

void Keep(const Shape& shape, void* value, std::string_view name);

template <class Record>
void Keep(Record& record, std::string_view name = {}) {
    Keep(kShape<Record>, &record, name);
}

}  // namespace Bounds
