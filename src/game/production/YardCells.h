#pragma once

#include <optional>
#include <vector>

#include "base/Vector.h"
#include "game/map/Cell.h"

class YardView;

// The cells on which the animals of a yard stand. Index.x grows towards the upper right. Index.y is 0 in the first row, and
// falls towards the lower right. Animals avoid cells where one would hide another.
class YardCells {
 public:
    struct YardCell {
        Cell Index;
        Vec2 LocalPosition;
        bool Available = true;  // false: an animal started here; no animal comes back to this cell
        bool Busy = false;      // an animal is here or on its way
        bool IsFree() const { return Available && !Busy; }
    };

    YardCells() = default;
    explicit YardCells(const YardView& yard);
    const std::vector<YardCell>& All() const { return _cells; }
    YardCell* At(Cell index);
    bool HasFree() const;
    Cell GetFreeCellID() const;  // far from the other animals; the first cell if none is free
    std::optional<Cell> GetFreeCellIDNearThis(Cell index) const;

 private:
    int ColumnsApart(const YardCell& cell) const;  // columns on the screen between the cell and the nearest animal

    std::vector<YardCell> _cells;
};
