#pragma once

#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "base/Vector.h"
#include "game/map/Cell.h"

// What the two kinds of yard differ in.
struct YardKind {
    std::string_view Id, Product, Tool, Sound;       // the tool gathers the product
    int Width = 0, Height = 0;                       // of the grid in which the animals walk
    float CellHeight = 0;                            // the edge of a cell, before it is seen at an angle
    Vec2 Start;                                      // of the first cell
    std::span<const Cell> Blocked;                   // the house, the fence
    float Reach = 0;                                 // how far from an animal's middle a finger touches it
    static const YardKind& Of(std::string_view id);  // one without cells for any other
};

// Where animals can stand in their yard: columns to the upper right, rows from 0 down to the lower right.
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
    YardCells(const YardKind& kind, float spread);
    const std::vector<YardCell>& All() const { return _cells; }
    YardCell* At(Cell index);
    bool HasFree() const;
    Cell GetFreeCellID() const;  // the first one when none is free
    std::optional<Cell> GetFreeCellIDNearThis(Cell index) const;

 private:
    std::vector<YardCell> _cells;
};
