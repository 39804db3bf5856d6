#include "game/production/YardCells.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "base/EnumerableEx.h"
#include "game/map/CoordUtils.h"
#include "game/production/YardView.h"

YardCells::YardCells(const YardView& yard) {
    Cell index;
    for (char ground : yard.Cells) {
        if (ground == ' ') {
            index = {0, index.y - 1};
            continue;
        }
        if (ground == '.') {
            const Vec2 at = Vec2{float(index.x), float(index.y)} * yard.CellHeight + yard.FirstCell;
            _cells.push_back({index, IsometricUtils::CartesianToIsometric(at.x, at.y) * yard.Spread});
        }
        ++index.x;
    }
}

YardCells::YardCell* YardCells::At(Cell index) {
    const auto found = std::find_if(_cells.begin(), _cells.end(), [&](const YardCell& cell) { return cell.Index == index; });
    return found == _cells.end() ? nullptr : &*found;
}

bool YardCells::HasFree() const {
    return std::any_of(_cells.begin(), _cells.end(), [](const YardCell& cell) { return cell.IsFree(); });
}

int YardCells::ColumnsApart(const YardCell& cell) const {
    const auto column = [](const YardCell& one) { return one.Index.x - one.Index.y; };
    int nearest = std::numeric_limits<int>::max();
    for (const YardCell& other : _cells)
        if (other.Busy) nearest = std::min(nearest, std::abs(column(cell) - column(other)));
    return nearest;
}

Cell YardCells::GetFreeCellID() const {
    int apart = 0;
    for (const YardCell& cell : _cells)
        if (cell.IsFree()) apart = std::max(apart, ColumnsApart(cell));
    Cells best;
    for (const YardCell& cell : _cells)
        if (cell.IsFree() && ColumnsApart(cell) == apart) best.push_back(cell.Index);
    return best.empty() ? _cells.front().Index : EnumerableEx::PickRandom(best);
}

std::optional<Cell> YardCells::GetFreeCellIDNearThis(Cell index) const {
    Cells free;
    for (const YardCell& cell : _cells)
        if (cell.IsFree() && std::abs(cell.Index.x - index.x) + std::abs(cell.Index.y - index.y) == 1 && ColumnsApart(cell) > 0)
            free.push_back(cell.Index);
    if (free.empty()) return {};
    return EnumerableEx::PickRandom(free);
}
