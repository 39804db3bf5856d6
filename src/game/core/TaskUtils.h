#pragma once

#include "base/Vector.h"

// Where the action happened for which tasks are counted now (rules/Tasks.h). The season's experience flies from there.
namespace TaskUtils {

struct TaskPlace {
    Vec3 Position;
    bool IsUI = false;
};
inline TaskPlace Place;

}  // namespace TaskUtils
