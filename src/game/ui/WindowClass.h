#pragma once

#include "game/ui/WindowTable.h"

// For the source files of windows and cells: lets the table know the class without a header.
template <class T>
Component& AddNamed(Object& object) {
    return object.Add<T>();
}
