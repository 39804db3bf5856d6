#pragma once

#include <optional>
#include <vector>

#include "game/map/Cell.h"

// Chooses the place to suggest for a new building, so that the farm looks tidy: fields extend the block of fields beside them,
// houses keep a free cell around them, no building hides a field or is hidden itself, and a meadow stays free for a later
// building.
namespace FarmPlan {

enum class Ground : char {
    Outside,
    Free,
    Unseen,  // free, but hidden by a picture
    Wild,    // the player can clear it
    Field,
    Built
};
using Land = std::vector<Ground>;  // the whole map, by MapGrid::IndexOf

struct Newcomer {
    enum Kind { Small, Field, House } Kind = Small;  // Small: anything else, such as a bench or a tree
    int Width = 1, Height = 1;
    Cells Hides = {};  // cells outside its footprint that its picture covers, relative to its anchor
};
struct Place {
    Cell Anchor;
    int Wild = 0;  // how many cells have to be cleared first; 0 if there is any free place
};
// The best place near that cell; empty when there would be no room even after clearing. `meadow` is the width of the meadow in
// cells, 0 for none.
std::optional<Place> Propose(const Land& land, const Newcomer& building, Cell near, int meadow);

}  // namespace FarmPlan
