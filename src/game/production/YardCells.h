#pragma once

#include <optional>
#include <vector>

#include "base/Vector.h"
#include "game/map/Cell.h"

class YardView;

// Where animals can stand in their yard: columns to the upper right, rows from 0 down to the lower right. None goes where another
// would hide it.
class YardCells {
 public:
    struct YardCell {
        Cell Index;
        Vec2 LocalPosition;
        bool Available = true;  // no animal has its own place here
        bool Busy = false;      // one is here or on its way
        bool IsFree() const { return Available && !Busy; }
    };

    YardCells() = default;
    explicit YardCells(const YardView& yard);
    const std::vector<YardCell>& All() const { return _cells; }
    YardCell* At(Cell index);
    bool HasFree() const;
    Cell GetFreeCellID() const;  // far from the others; the first one when none is free
    std::optional<Cell> GetFreeCellIDNearThis(Cell index) const;

 private:
    int ColumnsApart(const YardCell& cell) const;  // as seen on the screen, to the nearest animal

    std::vector<YardCell> _cells;
};
