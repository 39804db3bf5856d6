#pragma once

#include "game/ui/WindowTable.h"

// For the source files of windows, cells and small components. Instantiate it there: then the tables can create the class
// without its header.
template <class T>
Component& AddNamed(Object& object) {
    return object.Add<T>();
}
