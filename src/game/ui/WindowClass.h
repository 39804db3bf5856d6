#pragma once

#include "game/ui/WindowTable.h"

// For the source files of windows, cells and add-ons: lets the table know the class without a header.
template <class T>
Component& AddNamed(Object& object) {
    return object.Add<T>();
}
