#pragma once

#include <optional>
#include <vector>

#include "game/map/Cell.h"

// Where a new building is proposed, so that the farm becomes a handsome one: fields complete the block beside which they stand,
// houses keep a tile of air, nothing hides a field or is hidden itself, and a meadow stays free for what is still to come.
namespace FarmPlan {

enum class Ground : char {
    Outside,
    Free,
    Unseen,  // free, but a picture hides it
    Wild,    // it can be cleared
    Field,
    Built
};
using Land = std::vector<Ground>;  // of the whole map, by MapGrid::IndexOf

struct Newcomer {
    enum Kind { Small, Field, House } Kind = Small;  // Small: a bench or a tree may stand anywhere
    int Width = 1, Height = 1;
    Cells Hides = {};  // what its picture covers beyond its footprint, from its anchor
};
struct Place {
    Cell Anchor;
    int Wild = 0;  // cells that have to be cleared first; only when nothing is free
};
// The best one near that cell; none when not even clearing would make room. `meadow` is the side of the meadow that stays free.
std::optional<Place> Propose(const Land& land, const Newcomer& building, Cell near, int meadow);

}  // namespace FarmPlan
