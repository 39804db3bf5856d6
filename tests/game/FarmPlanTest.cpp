#include "game/map/FarmPlan.h"

#include <gtest/gtest.h>

#include "game/map/MapGrid.h"

using namespace FarmPlan;

namespace {

// Each letter is a cell: . free, h free but hidden, w wild, F field, B building. The player looks at it from the lower right.
struct PlanCase {
    const char* why;
    Newcomer building;
    std::vector<std::string> farm, proposed;  // N: the new building
    int meadow = 0;
};

Cell CellOf(const std::vector<std::string>& farm, std::size_t row, std::size_t column) {
    return {int(farm.size() - 1 - row), -int(column)};
}

std::vector<std::string> Proposed(const PlanCase& test) {
    Land land(MapGrid::kCells, Ground::Outside);
    for (std::size_t row = 0; row < test.farm.size(); ++row)
        for (std::size_t column = 0; column < test.farm[row].size(); ++column) {
            const char letter = test.farm[row][column];
            const Cell cell = CellOf(test.farm, row, column);
            land[std::size_t(MapGrid::IndexOf(cell))] = letter == 'w'   ? Ground::Wild
                                                        : letter == 'F' ? Ground::Field
                                                        : letter == 'B' ? Ground::Built
                                                        : letter == 'h' ? Ground::Unseen
                                                                        : Ground::Free;
        }
    const Cell near = CellOf(test.farm, test.farm.size() - 1, 0);
    const auto place = Propose(land, test.building, near, test.meadow);
    std::vector<std::string> farm = test.farm;
    if (!place) return farm;
    for (Cell cell : MapGrid::Footprint(place->Anchor, test.building.Width, test.building.Height))
        farm[farm.size() - 1 - std::size_t(cell.x)][std::size_t(-cell.y)] = 'N';
    return farm;
}

const PlanCase kCases[] = {
    {"a row of fields that has begun is filled",
     {Newcomer::Field},
     {"......", ".FFF..", ".FFF..", ".FF...", "......"},
     {"......", ".FFF..", ".FFF..", ".FFN..", "......"}},
    {"a full block grows on its shorter side, towards the player",
     {Newcomer::Field},
     {"......", ".FFF..", ".FFF..", "......", "......"},
     {"......", ".FFF..", ".FFF..", ".N....", "......"}},
    {"a free cell stays between two houses",
     {Newcomer::House, 2, 2},
     {"......", "......", "......", "BB....", "BB...."},
     {"......", "......", "......", "BB.NN.", "BB.NN."}},
    {"houses touch if there is no other place", {Newcomer::House, 2, 2}, {"BB..", "BB.."}, {"BBNN", "BBNN"}},
    {"a small thing stands where the player looks", {Newcomer::Small}, {"...", "...", "..."}, {"...", "...", "N.."}},
    {"not in a hidden place", {Newcomer::Small}, {"...", "...", "h.."}, {"...", "...", "hN."}},
    {"a house shows all of its front", {Newcomer::House, 2, 2}, {"...", "...", ".h.", "..."}, {"NN.", "NN.", ".h.", "..."}},
    {"its roof hides no field", {Newcomer::House, 2, 2, {{2, 0}, {2, -1}}}, {"FF..", "....", "...."}, {"FFNN", "..NN", "...."}},
    {"its roof hides as few fields as possible", {Newcomer::House, 2, 1, {{1, 0}, {1, -1}}}, {"FFF.", "...."}, {"FFF.", "..NN"}},
    {"houses stand behind the fields",
     {Newcomer::House, 2, 2},
     {"....", "....", "....", "FF..", "....", "....", "...."},
     {"NN..", "NN..", "....", "FF..", "....", "....", "...."}},
    {"a tree leaves the fields room to grow", {Newcomer::Small}, {"....", "....", "FF.."}, {"N...", "....", "FF.."}},
    {"the last meadow stays free", {Newcomer::Small}, {"...B", "...B", "...."}, {"...B", "...B", "...N"}, 3},
    {"where too little is free, the player has to clear as little as possible",
     {Newcomer::House, 2, 2},
     {"wwww", "wwww", "BB.w"},
     {"wwww", "wwNN", "BBNN"}},
    {"nothing can be cleared", {Newcomer::House, 2, 2}, {"BB", "Bw"}, {"BB", "Bw"}},
};

}  // namespace

TEST(FarmPlanTest, ProposesPlacesThatSuitTheFarm) {
    for (const PlanCase& test : kCases) EXPECT_EQ(Proposed(test), test.proposed) << test.why;
}
