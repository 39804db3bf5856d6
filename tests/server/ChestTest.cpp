#include "records/Buildings.h"
#include "records/Progress.h"
#include "records/Slots.h"
#include "records/requests/Buildings.h"
#include "records/requests/Production.h"
#include "server/FarmServer.h"

using namespace ErrorConsts;

TEST(ChestRequests, AreRefusedOutOfTurn) {
    FarmServer farm({.Level = 4,
                     .Consums = {{"golden_key", 1}},
                     .Custom = {{"autoGrassTimer", 1}},
                     .Builds = {{44, -22, "bronze_chest"},
                                {46, -22, "silver_chest"},
                                {50, -22, "mill"},
                                {.X = 48, .Y = -22, .Type = "box_chest", .Holds = {{"coins", 10}}}}});
    const auto builds = farm.Player()->Builds;
    const std::int64_t bronze = builds[0]->Id, silver = builds[1]->Id, mill = builds[2]->Id, box = builds[3]->Id;
    const auto unlock = [&](std::int64_t chest, bool key) { return farm.Ask(Requests::SlotsOpenChest{chest, key}); };
    const auto open = [&](std::int64_t chest, const char* kind) {
        return farm.Ask(Requests::BuildsRemoveChest{{.Bid = chest, .T = kind}});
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
    EXPECT_EQ(farm.Has("golden_key"), 0);
    EXPECT_GE(farm.Player()->Drops["coins"], 80);
    const auto achievs = farm.Player()->Achievs;
    const auto opened = std::ranges::find(achievs, "locksmith", &Net::AuthResponse::Achiev::Id);
    ASSERT_NE(opened, achievs.end());
    EXPECT_EQ(opened->Count, 1) << "the key counts as opening a chest, but a lock-pick that is still at work doesn't";
}
