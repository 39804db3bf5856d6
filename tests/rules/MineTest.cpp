/*
 * Plays digs in the mine on a field with known contents: a tool gives strikes, cells are opened,
 * and completing pays the finds and draws a new field. Further tests cover adverts, the helpers
 * that look at neighbours and hidden goods, the login and a reply to a repair. The fixture's Do
 * runs each request as the game would, first May, then the draw if there is one, then the change.
 * Most tests read mine, which is the player's own record.
 */
#include "rules/Mine.h"

#include <gtest/gtest.h>

#include "base/Dice.h"
#include "records/Buildings.h"
#include "records/Player.h"
#include "records/Sea.h"
#include "records/Slots.h"
#include "records/requests/Sea.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Action.h"
#include "rules/Constants.h"
#include "rules/Repairs.h"

using namespace MineUtils;
using Requests::MineAdd, Requests::MineOpen, Requests::MineComplete;

namespace {

// A field with bombs in its first two cells, a brick in the third, two nails in the fourth, and nothing else.
struct Digging : testing::Test {
    std::shared_ptr<const Net::Static::Static> config = Net::Static::Load(R"({
        "productDatas": [{"id":"brick","needLevel":1,"rubyPrice":5}, {"id":"nail","needLevel":1,"rubyPrice":2}, {"id":"ruby","needLevel":90},
            {"id":"coins","needLevel":1,"rubyPrice":99}, {"id":"pickaxe"}],
        "giftDatas": [{"id":"mine","toLevel":100,"gifts":[{"type":"bomb","min":1,"max":1,"prob":1}, {"type":"empty","min":1,"max":1,"prob":1},
            {"type":"coins","min":3,"max":9,"prob":1}, {"type":"ruby","min":1,"max":1,"prob":50}]}],
        "constDatas": [{"key":"axeMineCount","value":3}, {"key":"advMineAttemptsInc","value":2}, {"key":"advMineAttemptsCount","value":1},
            {"key":"advCount","value":9}, {"key":"advMineAttemptsInterval","value":600}, {"key":"advMineFactor","value":0.5}]})");
    Net::AuthResponse::Player player;
    // A reference into player, so changes by the requests show up here, and assigning to mine
    // replaces the contents of the player's record. It has to be declared after player.
    Mine& mine = *player.Mine;
    Dice dice{1};
    Effects effects;
    OwnFarm farm{player, *config, 1000, effects};

    Digging() {
        player.Level = 12;
        // Id equals the index, so the tests can use one number for both the request and
        // mine.Slots. The field has 36 cells in rows of six.
        for (std::int64_t id = 0; id < kCells; ++id) mine.Slots.push_back({.Id = id, .Type = "empty", .Amount = 1});
        mine.Slots[0].Type = mine.Slots[1].Type = "bomb";
        mine.Slots[2].Type = "brick";
        mine.Slots[3] = {.Id = 3, .Type = "nail", .Amount = 2};
    }
    // Returns false if May objects, and then neither draws nor changes anything, so last still
    // holds the outcome of the request before. Only requests with a reply use the dice.
    template <class Request>
    bool Do(const Request& request) {
        if (request.May(farm)) return false;
        if constexpr (Requests::HasReply<Request>)
            last = request.Do(farm, request.Draw(farm, dice));
        else
            last = request.Do(farm);
        return true;
    }
    Outcome last;
};

// Keeps the order of the goods and ends each entry with a space, which is why the expected texts
// end with one too.
std::string Told(const std::vector<Consum>& goods) {
    std::string told;
    for (const Consum& one : goods) told += std::to_string(one.Amount) + " " + one.Type + " ";
    return told;
}

}  // namespace

TEST_F(Digging, ABombDoesNoHarmInTheFirstCellAndEndsTheDigInAnyOther) {
    EXPECT_FALSE(Do(MineOpen{0})) << "without a tool";
    // Gives the 3 strikes of axeMineCount.
    ASSERT_TRUE(Do(MineAdd{"pickaxe"}));
    EXPECT_FALSE(Do(MineAdd{"pickaxe"})) << "a tool begins a dig, it never adds to one";
    ASSERT_TRUE(Do(MineOpen{0}));
    // The bomb is turned into an empty cell, so it neither ends the dig nor is found by
    // HaveOpenedBomb later.
    EXPECT_EQ(mine.Slots[0].Type, "empty");
    EXPECT_EQ(mine.SlotCollected, 1);
    EXPECT_FALSE(Do(MineOpen{0})) << "this cell is already open";
    EXPECT_FALSE(Do(MineOpen{kCells})) << "there is no such cell";
    EXPECT_FALSE(Do(MineComplete{})) << "there are strikes left";

    ASSERT_TRUE(Do(MineOpen{1}));
    EXPECT_TRUE(HaveOpenedBomb(mine));
    EXPECT_TRUE(last.Steps.empty()) << "a bomb doesn't count for tasks";
    // Still 1: the cell with the bomb isn't counted as collected.
    EXPECT_EQ(mine.SlotCollected, 1);
    EXPECT_FALSE(Do(MineOpen{2}));
    EXPECT_FALSE(Do(MineAdd{"adv", true})) << "an advert doesn't help after a bomb";
    // Only two of the three strikes were used, but an opened bomb allows completing at once.
    EXPECT_TRUE(Do(MineComplete{}));
}

TEST_F(Digging, TheFindsArePaidAtTheEndAndANewFieldIsDrawn) {
    ASSERT_TRUE(Do(MineAdd{"pickaxe"}));
    // Three strikes for a brick, two nails and an empty cell. The empty one uses up a strike but
    // doesn't appear among the finds.
    for (const std::int64_t cell : {2, 3, 9}) ASSERT_TRUE(Do(MineOpen{cell}));
    ASSERT_TRUE(IsOver(mine));
    // The player's number is a record and not a sum: this dig opened 3 cells, so 2 becomes 3 and
    // not 5.
    player.Service.MineSlotCollected = 2;
    ASSERT_TRUE(Do(MineComplete{}));
    EXPECT_EQ(Told(last.Gained), "1 brick 2 nail ");
    EXPECT_EQ(player.Drops["nail"], 2);
    ASSERT_EQ(last.Steps.size(), 2u);
    EXPECT_EQ(last.Steps[0].Type, TaskType::MINE_OPEN_CELLS_ONCE);
    EXPECT_EQ(player.Service.MineSlotCollected, 3);
    EXPECT_FALSE(Do(MineComplete{})) << "twice";
    EXPECT_FALSE(mine.Started);
    ASSERT_EQ(std::ssize(mine.Slots), kCells);
    std::map<std::string, int> drawn;
    // Counts closed cells only, so the sum below also proves that no cell of the new field is
    // open.
    for (const auto& cell : mine.Slots) drawn[cell.Type] += !cell.IsOpen;
    EXPECT_GT(drawn["bomb"], 3);
    // Ruby needs level 90 and the player has 12. With its weight of 50 it would fill most of the
    // field if the level were ignored.
    EXPECT_EQ(drawn["bomb"] + drawn["empty"] + drawn["coins"], kCells) << "nothing above the player's level";
}

TEST_F(Digging, AnAdvertGivesMoreStrikes) {
    struct Case {
        const char* why;
        std::int64_t attempts, collected, watched, timer;
        bool may;
    };
    // The clock stands at 1000 and half of the field is 18 cells. So 17 collected cells still
    // allow an advert and 18 don't; a timer of 1000 has run out and one of 1001 hasn't.
    constexpr Case kCases[] = {
        {"all strikes are used up", 0, 17, 0, 0, true},
        {"there are some left", 1, 3, 0, 0, false},
        {"half of the field is open", 0, 18, 0, 0, false},
        {"one a day", 0, 3, 1, 0, false},
        {"not so soon", 0, 3, 0, 1001, false},
        {"the pause is over", 0, 3, 0, 1000, true},
    };
    for (const Case& one : kCases) {
        // Each case sets everything that matters anew, because an accepted advert changes the
        // strikes, the counter and the timer.
        mine.Started = mine.Completed = true;
        mine.Attempts = one.attempts;
        mine.SlotCollected = one.collected;
        ProjectUtils::SetPlayerCustomLong(farm, Custom::AdvMineAttemptsCounter, one.watched);
        ProjectUtils::SetPlayerCustomLong(farm, Custom::AdvMineAttemptsTimer, one.timer);
        EXPECT_EQ(Do(MineAdd{"adv", true}), one.may) << one.why;
        if (!one.may) continue;
        EXPECT_EQ(mine.Attempts, 2);
        // The next advert is possible after advMineAttemptsInterval: 1000 + 600.
        EXPECT_EQ(ProjectUtils::GetPlayerCustomLong(player, Custom::AdvMineAttemptsTimer), 1600);
        // The count serves as the index of a cell: 17 in the first case and 3 in the last. They
        // differ and neither is a bomb, so both are still closed when their turn comes.
        EXPECT_TRUE(Do(MineOpen{one.collected})) << "the dig goes on";
    }
}

TEST_F(Digging, FindsNeighboursOfCellsAndTheBestHiddenGoods) {
    using Cells = std::vector<std::int64_t>;
    // The order counts: left and right, then the row below, then the row above. Cell 5 ends its
    // row, so 6 and 12 are no neighbours of it.
    EXPECT_EQ(GetNearest(0), (Cells{1, 6, 7}));
    EXPECT_EQ(GetNearest(5), (Cells{4, 10, 11}));
    EXPECT_EQ(GetNearest(35), (Cells{34, 28, 29}));
    EXPECT_EQ(GetNearest(14), (Cells{13, 15, 19, 20, 21, 7, 8, 9}));

    Cells powder;
    for (std::int64_t cell = 0; cell < kCells; ++cell)
        if (IsBesideBomb(mine, cell)) powder.push_back(cell);
    EXPECT_EQ(powder, (Cells{0, 1, 2, 6, 7, 8})) << "also the cells of the bombs, because they lie side by side";

    // Sorted by worth in rubies: one brick is worth 5, two nails 2 * 2 = 4.
    EXPECT_EQ(Told(GetBestHidden(farm)), "1 brick 2 nail ");
    for (const std::size_t cell : {7, 8, 9}) mine.Slots[cell].Type = "brick";
    mine.Slots[10] = {.Id = 10, .Type = "coins", .Amount = 900};
    // Of four bricks a second one is named only after the nails, and the list ends at three
    // entries. The coins are left out however many there are.
    EXPECT_EQ(Told(GetBestHidden(farm)), "1 brick 2 nail 1 brick ") << "another type comes first";
    for (auto& cell : mine.Slots) cell.IsOpen = cell.Type != "coins";
    EXPECT_TRUE(GetBestHidden(farm).empty());
}

TEST_F(Digging, OnlyAMineHasAField) {
    // Clears the player's record through the reference; without a building of type "mine" the
    // login must not fill it.
    mine = {};
    UpdateAtLogin(farm, dice);
    EXPECT_TRUE(mine.Slots.empty());
    EXPECT_FALSE(Do(MineAdd{"pickaxe"}));
    player.Builds.push_back(std::make_shared<Net::AuthResponse::Build>());
    player.Builds[0]->Type = "mine";
    UpdateAtLogin(farm, dice);
    EXPECT_EQ(std::ssize(mine.Slots), kCells);
}

TEST_F(Digging, AnUnreadableReplyToARepairLeavesTheMineAsItWas) {
    mine.Attempts = 7;
    Net::Static::BuildData whole;
    whole.Id = "mine";
    // The slots have the wrong type, so the whole reply is dropped, including the attempts that
    // could be read.
    Repairs::TakeOpening(farm, whole, RawJson{R"({"attempts": 3, "slots": "x"})"});
    EXPECT_EQ(7, mine.Attempts);
    // This number still fits into 64 bits, so only a limit in the reader can bring it below 1e12.
    Repairs::TakeOpening(farm, whole, RawJson{R"("{\"attempts\": 3, \"slotCollected\": 9000000000000000000}")"});
    EXPECT_EQ(3, mine.Attempts) << "the reply may be a JSON string";
    EXPECT_LT(mine.SlotCollected, 1e12) << "numbers are limited as in other replies";
}
