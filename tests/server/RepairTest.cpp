#include "base/Json.h"
#include "records/Buildings.h"
#include "records/FarmReplies.h"
#include "records/Greenhouse.h"
#include "records/Slots.h"
#include "records/requests/Buildings.h"
#include "records/requests/Production.h"
#include "rules/Buildings.h"
#include "server/FarmServer.h"

namespace {

using namespace ErrorConsts;

struct RepairRequests : testing::Test, FarmServer {
    RepairRequests()
        : FarmServer({.Level = 20,
                      .Consums = {{"coins", 9000}, {"plank", 11}, {"nail", 8}, {"hammer", 9}, {"brick", 14}, {"bolt", 6}},
                      .Custom = {{"barnCapacity", 75}, {"barnLevel", 1}, {"siloCapacity", 75}, {"siloLevel", 1}},
                      .Builds = {{44, -22, "mill"},
                                 {48, -22, "stone_stairs_repair"},
                                 {51, -22, "metal_bridge_repair"},
                                 {54, -22, "submarine_pier_repair"},
                                 {44, -18, "lighthouse_repair"},
                                 {48, -14, "pier_repair"},
                                 {55, -18, "buildsite_1", "hive", 60},
                                 {57, -18, "buildsite_3"},
                                 {53, -14, "buildsite_4", "greenhouse", 60}}}) {}

    template <class Request>
    std::int32_t Ask(const char* kind) {
        const auto player = Player();
        for (const auto& build : player->Builds)
            if (build->Type == kind) return FarmServer::Ask(Request{{.Bid = build->Id, .T = kind}});
        return -1;
    }
    std::int32_t Extend(const char* storage) { return FarmServer::Ask(Requests::ConsumsUpgradeStorage{storage}); }
};

}  // namespace

TEST_F(RepairRequests, RepairOnlyWhatIsBrokenReachedAndPaid) {
    const std::string before = ToJson(*Player());
    EXPECT_EQ(Ask<Requests::BuildsRepairBuilding>("mill"), Builds::MISMATCHED_BID);
    EXPECT_EQ(Ask<Requests::BuildsRepairBuilding>("metal_bridge_repair"), Regions::INSUFFICIENT_PLAYER_LEVEL);
    EXPECT_EQ(Ask<Requests::BuildsRepairBuilding>("stone_stairs_repair"), Regions::NO_REQUIRED_REGION);
    EXPECT_EQ(Ask<Requests::BuildsRepairBuilding>("lighthouse_repair"), NOT_ENOUGH) << "no paint";
    EXPECT_EQ(ToJson(*Player()), before);

    EXPECT_EQ(Ask<Requests::BuildsRepairBuilding>("submarine_pier_repair"), 0);
    EXPECT_EQ(Has("coins"), 5500);
    EXPECT_EQ(Has("xp"), 120);
    const auto pier = Player()->Builds.back();
    EXPECT_EQ(pier->Type, "submarine_pier");
    EXPECT_EQ(pier->X, 54);
    EXPECT_EQ(Ask<Requests::BuildsRepairBuilding>("submarine_pier_repair"), -1) << "the broken pier has been replaced";
}

TEST_F(RepairRequests, FinishASiteInItsTimeForTheMaterials) {
    EXPECT_EQ(Ask<Requests::BuildsReplaceBuildingSite>("mill"), Builds::MISMATCHED_BID);
    EXPECT_EQ(Ask<Requests::BuildsReplaceBuildingSite>("buildsite_3"), Builds::NO_BUILDING_SLOT) << "nothing is built there";
    EXPECT_EQ(Ask<Requests::BuildsReplaceBuildingSite>("buildsite_1"), Builds::NOT_COMPLETED);
    server.SkipTime(60);
    mate.now = server.Now();
    EXPECT_EQ(Ask<Requests::BuildsReplaceBuildingSite>("buildsite_1"), 0);
    EXPECT_EQ(Has("plank"), 9);
    EXPECT_EQ(Has("nail"), 6);
    const auto player = Player();
    EXPECT_EQ(player->Builds.back()->Type, "hive");
    EXPECT_EQ(player->Slots.back()->Pid, "honey");
    EXPECT_EQ(Buildings::Count(*player, "hive"), 1) << "the site no longer counts as a second hive";
    EXPECT_GT(player->Custom["nectarTimer"].AsNumber().value_or(0), 0) << "the bees have begun to fly";
    EXPECT_EQ(Ask<Requests::BuildsReplaceBuildingSite>("buildsite_4"), 0);
    ASSERT_EQ(Player()->Vegetables->Greenhouses.size(), 1u);
    EXPECT_EQ(Player()->Vegetables->Greenhouses[0]->Bid, Player()->Builds.back()->Id);
}

TEST_F(RepairRequests, ExtendStorageLevelByLevel) {
    EXPECT_EQ(Extend("cellar"), REFUSED);
    EXPECT_EQ(Extend("silo"), NOT_ENOUGH);
    EXPECT_EQ(Extend("barn"), 0);
    EXPECT_EQ(Extend("barn"), 0);
    EXPECT_EQ(Has("hammer"), 9 - 1 - 1);
    EXPECT_EQ(Player()->Custom["barnCapacity"].AsNumber(), 175);
    EXPECT_EQ(Player()->Custom["barnLevel"].AsNumber(), 3);
}
