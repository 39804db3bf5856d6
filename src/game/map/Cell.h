#pragma once

#include <cstdint>
#include <vector>

#include "base/Vector.h"

// A cell of the farm in the grid frame of reference, which all tables of the map use: x from -54 to 55, y from -109 to 0.
struct Cell {
    int x = 0, y = 0;

    friend Cell operator+(Cell a, Cell b) { return {a.x + b.x, a.y + b.y}; }
    friend bool operator==(const Cell&, const Cell&) = default;
};

// A cell in the data frame of reference, which the records use. On the screen x (0 to 109) runs to the lower right, y (-54 to
// 55) to the upper right.
struct DataCell {
    std::int64_t x = 0, y = 0;
    friend bool operator==(const DataCell&, const DataCell&) = default;
};

using Cells = std::vector<Cell>;
