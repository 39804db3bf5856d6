#include <gtest/gtest.h>

#include "FarmContent.h"
#include "base/Log.h"
#include "records/Errors.h"
#include "records/requests/Buildings.h"
#include "records/requests/Production.h"
#include "rules/Slots.h"
#include "server/GameServer.h"
#include "server/Playmate.h"

using namespace ErrorConsts;

TEST(ChestRequests, AreRefusedOutOfTurn) {
    FarmContent content{
        R"({"name": "Ann", "level": 4, "regions": ["_0"], "custom": {"autoGrassTimer": 1}, "consums": {"golden_key": 1},
        "builds": [{"type": "bronze_chest", "x": 44, "y": -22}, {"type": "silver_chest", "x": 46, "y": -22}, {"type": "mill", "x": 50, "y": -22},
                   {"type": "box_chest", "x": 48, "y": -22, "holds": [{"type": "coins", "amount": 10}]}]})"};
    GameServer server{{.Content = content.Path}};
    Playmate mate{server.Port(), "1234567890"};
    mate.LogIn("gen_0123456789abcdef0123456789abcdef", server.Key()), mate.now = server.Now();
    const auto builds = server.PlayerOf()->Builds;
    const std::int64_t bronze = builds[0]->Id, silver = builds[1]->Id, mill = builds[2]->Id, box = builds[3]->Id;
    const auto unlock = [&](std::int64_t chest, bool key) {
        return std::max(0, mate.Send(Requests::SlotsOpenChest{chest, key}).error.Code);
    };
    const auto open = [&](std::int64_t chest, const char* kind) {
        return std::max(0, mate.Send(Requests::BuildsRemoveChest{.Bid = chest, .T = kind}).error.Code);
    };

    EXPECT_EQ(unlock(9999, false), Builds::NO_SUCH_BUILDING);
    EXPECT_EQ(unlock(mill, false), Builds::MISMATCHED_BID);
    EXPECT_EQ(unlock(box, true), Builds::MISMATCHED_BID) << "it has no lock";
    EXPECT_EQ(open(bronze, "bronze_chest"), Builds::CHEST_IS_CLOSED);
    EXPECT_EQ(unlock(bronze, false), 0);
    EXPECT_EQ(unlock(bronze, true), Slots::CHEST_IS_ALREADY_OPEN);
    EXPECT_EQ(open(bronze, "bronze_chest"), Builds::CHEST_IS_CLOSED);
    EXPECT_EQ(unlock(silver, false), Slots::OTHER_CHEST_IS_LOCK_PICKING);
    EXPECT_EQ(unlock(silver, true), 0);
    EXPECT_EQ(open(silver, "golden_chest"), Builds::MISMATCHED_BID);
    EXPECT_EQ(open(silver, "silver_chest"), 0);
    EXPECT_EQ(open(silver, "silver_chest"), Builds::NO_SUCH_BUILDING);
    EXPECT_EQ(server.PlayerOf()->Consums["golden_key"], 0);
    EXPECT_GE(server.PlayerOf()->Drops["coins"], 80);
    EXPECT_EQ(LoggedFaults(), 0);
}
