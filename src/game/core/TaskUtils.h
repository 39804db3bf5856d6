#pragma once

#include "base/Vector.h"

// The place of the action whose tasks are being counted (rules/Tasks.h). The season's experience, and rubies for the piggy bank,
// fly from there.
namespace TaskUtils {

struct TaskPlace {
    Vec3 Position;
    bool IsUI = false;
};
inline TaskPlace Place;

}  // namespace TaskUtils
