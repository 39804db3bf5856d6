#pragma once

#include "base/Vector.h"

// Where what the tasks count now has happened (rules/Tasks.h): the season's signs fly from there.
namespace TaskUtils {

struct TaskPlace {
    Vec3 Position;
    bool IsUI = false;
};
inline TaskPlace Place;

}  // namespace TaskUtils
