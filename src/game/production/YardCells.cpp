#include "game/production/YardCells.h"

#include <algorithm>
#include <cstdlib>

#include "base/EnumerableEx.h"
#include "base/Lookup.h"
#include "game/map/CoordUtils.h"

namespace {

constexpr Cell kHenHouse[] = {
    {0, 0},  {1, 0},  {2, 0},  {3, 0},  {4, 0},  {5, 0},  {6, 0},  {7, 0},   // the fence behind
    {0, -7}, {1, -7}, {2, -7}, {3, -7}, {4, -7}, {5, -7}, {6, -7}, {7, -7},  // and in front
    {0, -1}, {0, -2}, {0, -3}, {0, -4}, {0, -5}, {0, -6},                    // to the left
    {7, -1}, {7, -2}, {7, -3}, {7, -4}, {7, -5}, {7, -6},                    // to the right
    {1, -1}, {2, -1}, {3, -1}, {4, -1}, {5, -1}, {6, -1}, {5, -2}, {6, -2}, {6, -3},
};
constexpr Cell kCowHouse[] = {{2, 0}, {2, -1}};

constexpr YardKind kKinds[] = {
    {"hen_house", "egg", "egg_basket", "chicken_ingathering", 8, 8, 0.55f, {}, kHenHouse, 0.5f},
    {"cow_house", "milk", "milk_bucket", "cow_ingathering", 3, 3, 1.21f, {0.242f, -0.242f}, kCowHouse, 0.75f},
};

}  // namespace

const YardKind& YardKind::Of(std::string_view id) {
    static constexpr YardKind kNone;
    const auto found = std::find_if(std::begin(kKinds), std::end(kKinds), [&](const YardKind& kind) { return kind.Id == id; });
    return found == std::end(kKinds) ? kNone : *found;
}

YardCells::YardCells(const YardKind& kind, float spread) {
    for (int y = 0; y > -kind.Height; --y)
        for (int x = 0; x < kind.Width; ++x) {
            const Cell index{x, y};
            if (Contains(kind.Blocked, index)) continue;
            const Vec2 at = Vec2{float(x), float(y)} * kind.CellHeight + kind.Start;
            _cells.push_back({index, IsometricUtils::CartesianToIsometric(at.x, at.y) * spread});
        }
}

YardCells::YardCell* YardCells::At(Cell index) {
    const auto found = std::find_if(_cells.begin(), _cells.end(), [&](const YardCell& cell) { return cell.Index == index; });
    return found == _cells.end() ? nullptr : &*found;
}

bool YardCells::HasFree() const {
    return std::any_of(_cells.begin(), _cells.end(), [](const YardCell& cell) { return cell.IsFree(); });
}

Cell YardCells::GetFreeCellID() const {
    Cells free;
    for (const YardCell& cell : _cells)
        if (cell.IsFree()) free.push_back(cell.Index);
    return free.empty() ? _cells.front().Index : EnumerableEx::PickRandom(free);
}

std::optional<Cell> YardCells::GetFreeCellIDNearThis(Cell index) const {
    Cells free;
    for (const YardCell& cell : _cells)
        if (cell.IsFree() && std::abs(cell.Index.x - index.x) + std::abs(cell.Index.y - index.y) == 1) free.push_back(cell.Index);
    if (free.empty()) return {};
    return EnumerableEx::PickRandom(free);
}
