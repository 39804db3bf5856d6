#include "game/map/FarmPlan.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "game/map/MapGrid.h"

namespace {

using namespace FarmPlan;

Ground At(const Land& land, Cell cell) {
    return MapGrid::Holds(cell) ? land[std::size_t(MapGrid::IndexOf(cell))] : Ground::Outside;
}
bool IsTaken(Ground ground) { return ground == Ground::Field || ground == Ground::Built; }
float Distance(Cell a, Cell b) { return std::hypot(float(a.x - b.x), float(a.y - b.y)); }

// How many cells of the footprint have to be cleared. Empty when it lies partly outside, or on something that stays.
std::optional<int> WildOn(const Land& land, Cell anchor, int width, int height) {
    int wild = 0;
    for (Cell cell : MapGrid::Footprint(anchor, width, height)) {
        const Ground ground = At(land, cell);
        if (ground == Ground::Outside || IsTaken(ground)) return {};
        wild += ground == Ground::Wild;
    }
    return wild;
}

// Whether a footprint and a square of cells overlap. Both reach from their anchors towards higher x and lower y.
bool Overlap(Cell a, int aWidth, int aHeight, Cell b, int size) {
    return a.x < b.x + size && b.x < a.x + aHeight && a.y > b.y - size && b.y > a.y - aWidth;
}

// Chooses the meadow, a square of cells to keep free: with little to clear, and away from the fields, so that they can extend.
std::optional<Cell> Meadow(const Land& land, const Cells& cells, int size) {
    constexpr float kAway = 6, kClearing = 3;  // cells
    std::optional<Cell> best;
    float most = -1000;
    for (Cell cell : cells) {
        const auto wild = WildOn(land, cell, size, size);
        if (!wild) continue;
        float away = kAway;
        for (Cell field : cells)
            if (At(land, field) == Ground::Field) away = std::min(away, Distance(field, cell + Cell{size / 2, -size / 2}));
        if (const float worth = away - kClearing * float(*wild); worth > most) most = worth, best = cell;
    }
    return best;
}

// The fields that are connected with the one nearest to `near`.
struct Block {
    Cells Fields;
    Cell Low, High;

    Block(const Land& land, const Cells& cells, Cell near) {
        std::optional<Cell> first;
        for (Cell cell : cells)
            if (At(land, cell) == Ground::Field && (!first || Distance(cell, near) < Distance(*first, near))) first = cell;
        if (!first) return;
        Fields = {*first};
        Low = High = *first;
        for (std::size_t i = 0; i < Fields.size(); ++i)
            for (Cell step : kSteps)
                if (const Cell next = Fields[i] + step; At(land, next) == Ground::Field && !Holds(next)) Add(next);
    }
    // How large and how far from a square the block would be with another field there: lower is better. Empty when the cell
    // does not touch the block.
    std::optional<int> With(Cell cell) const {
        if (std::none_of(std::begin(kSteps), std::end(kSteps), [&](Cell step) { return Holds(cell + step); })) return {};
        const int along = std::max(High.x, cell.x) - std::min(Low.x, cell.x) + 1,
                  across = std::max(High.y, cell.y) - std::min(Low.y, cell.y) + 1;
        return 10 * (along + across) + std::max(along, across);
    }

 private:
    static constexpr Cell kSteps[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
    bool Holds(Cell cell) const { return std::ranges::find(Fields, cell) != Fields.end(); }
    void Add(Cell cell) {
        Fields.push_back(cell);
        Low = {std::min(Low.x, cell.x), std::min(Low.y, cell.y)};
        High = {std::max(High.x, cell.x), std::max(High.y, cell.y)};
    }
};

float UnseenShare(const Land& land, Cell anchor, const Newcomer& building) {
    const Cells cells = MapGrid::Footprint(anchor, building.Width, building.Height);
    const auto unseen = std::ranges::count(cells, Ground::Unseen, [&](Cell cell) { return At(land, cell); });
    return float(unseen) / float(cells.size());
}

Cells Around(Cell anchor, const Newcomer& building) {
    return MapGrid::Footprint(anchor + Cell{-1, 1}, building.Width + 2, building.Height + 2);
}

// Penalty for a house in front of the fields, which extend towards the player, for free land that its roof would hide, and for
// neighbours without a free cell between them.
float FlawsOfHouse(const Land& land, Cell anchor, const Newcomer& house, const Block& fields) {
    constexpr int kFront = 12;  // cells in front of the fields: a house that is farther away is no worse
    constexpr float kBefore = 3, kWasted = 2, kCrowded = 12;
    const int before = fields.Fields.empty() ? 0 : fields.High.x + fields.High.y - anchor.x - anchor.y;
    const auto wasted = std::ranges::count(house.Hides, Ground::Free, [&](Cell cell) { return At(land, anchor + cell); });
    const auto neighbours = std::ranges::count_if(Around(anchor, house), [&](Cell cell) { return IsTaken(At(land, cell)); });
    return kBefore * float(std::clamp(before, 0, kFront)) + kWasted * float(wasted) +
           (neighbours > 0 ? kCrowded + float(neighbours) : 0);
}

}  // namespace

std::optional<Place> FarmPlan::Propose(const Land& land, const Newcomer& building, Cell near, int meadow) {
    constexpr float kHidden = 500, kElsewhere = 1000, kInTheWay = 12;  // penalties, in cells of distance
    Cells cells;
    for (int x = MapGrid::kLeft; x < MapGrid::kLeft + MapGrid::kSize; ++x)
        for (int y = MapGrid::kTop; y > MapGrid::kTop - MapGrid::kSize; --y)
            if (At(land, {x, y}) != Ground::Outside) cells.push_back({x, y});
    const auto free = meadow > 0 ? Meadow(land, cells, meadow) : std::nullopt;
    const Block block(land, cells, near);

    struct Choice {
        int Wild;
        std::ptrdiff_t HiddenFields;
        bool SpoilsMeadow;
        float Flaws;
        Cell Anchor;
        auto Rank() const { return std::tuple(Wild, HiddenFields, SpoilsMeadow, Flaws); }
    };
    std::vector<Choice> choices;
    for (Cell cell : cells) {
        const auto wild = WildOn(land, cell, building.Width, building.Height);
        if (!wild) continue;
        float flaws = Distance(cell, near);
        if (building.Kind == Newcomer::House) flaws += FlawsOfHouse(land, cell, building, block);
        if (building.Kind == Newcomer::Small)
            if (std::ranges::any_of(Around(cell, building), [&](Cell next) { return IsTaken(At(land, next)); }))
                flaws += kInTheWay;
        if (building.Kind == Newcomer::Field && !block.Fields.empty()) {
            const auto shape = block.With(cell);
            flaws = flaws / 100 + (shape ? float(*shape) : kElsewhere + flaws);
            // What stands directly in front of a field on the screen would hide it.
            if (IsTaken(At(land, cell + Cell{-1, -1}))) flaws += kHidden;
        }
        flaws += kHidden * UnseenShare(land, cell, building);
        const auto hiddenFields =
            std::ranges::count(building.Hides, Ground::Field, [&](Cell hidden) { return At(land, cell + hidden); });
        const bool spoilsMeadow = free && Overlap(cell, building.Width, building.Height, *free, meadow);
        choices.push_back({*wild, hiddenFields, spoilsMeadow, flaws, cell});
    }
    const auto best = std::ranges::min_element(choices, {}, &Choice::Rank);
    return best == choices.end() ? std::nullopt : std::optional(Place{best->Anchor, best->Wild});
}
