#include "records/Buildings.h"
#include "records/Slots.h"
#include "records/requests/Buildings.h"
#include "records/requests/Production.h"
#include "rules/Slots.h"
#include "server/FarmServer.h"

namespace {

using namespace ErrorConsts;

// The yard has 17 x 15 cells from 44, -22. The orchard, region _1, is beside it and for sale.
struct LandRequests : testing::Test, FarmServer {
    LandRequests()
        : FarmServer({.Level = 4,
                      .Consums = {{"coins", 450}, {"pickaxe", 1}, {"saw", 1}, {"map_piece", 1}, {"stake", 1}, {"deed", 1}},
                      .Custom = {{"autoGrassTimer", 1}},
                      .Builds = {{44, -22, "small_stone_1"},
                                 {46, -22, "small_tree_3"},
                                 {48, -22, "autoGrass"},
                                 {50, -22, "small_stone_1"},
                                 {52, -22, "mill"}}}) {}

    std::int64_t Count(std::string_view kind) {
        const auto player = Player();
        return std::count_if(player->Builds.begin(), player->Builds.end(),
                             [&](const auto& build) { return build->Type == kind; });
    }
    std::int32_t Clear(std::size_t index, const std::string& kind) {
        return Ask(Requests::BuildsRemoveEnvironmentObject{{.Bid = Player()->Builds[index]->Id, .T = kind}});
    }
};

}  // namespace

TEST_F(LandRequests, ARegionOpensWithItsSecondPart) {
    using namespace Regions;
    EXPECT_EQ(Ask(Requests::RegionUnlock{"_99", true}), REGION_NOT_EXISTS);
    EXPECT_EQ(Ask(Requests::RegionUnlock{"_0", true}), REGION_IS_ALREADY_OPEN);
    EXPECT_EQ(Ask(Requests::RegionUnlock{"_2", true}), INSUFFICIENT_PLAYER_LEVEL);
    EXPECT_EQ(Ask(Requests::RegionUnlock{"_1"}), REFUSED) << "a purchase needs at least one part";

    EXPECT_EQ(Ask(Requests::RegionUnlock{"_1", false, true}), 0);
    EXPECT_EQ(Has("deed"), 0);
    EXPECT_EQ(Player()->Regions, std::vector<std::string>{"_0"});
    EXPECT_EQ(Ask(Requests::RegionUnlock{"_1", true, true}), ALREADY_PAID);
    EXPECT_EQ(Has("coins"), 450);

    const std::int64_t last = Player()->Service.IndexId;
    EXPECT_EQ(Ask(Requests::RegionUnlock{"_1", true}), 0);
    const auto player = Player();
    EXPECT_EQ(Has("coins"), 50);
    EXPECT_EQ(player->Regions, (std::vector<std::string>{"_0", "_1"}));
    EXPECT_TRUE(player->RegionsPrepaid.empty());
    EXPECT_EQ(Count("sell_plate"), 0);
    const auto& tree = *player->Builds[5];
    EXPECT_EQ(tree.Type, "apple_tree");
    EXPECT_EQ(tree.Id, last + 1);
    const auto slot = SlotUtils::SlotsOf(*player, tree.Id).at(0);
    EXPECT_EQ(slot->Id, last + 2);
    EXPECT_EQ(slot->StartTime, mate.now) << "it grows from now on";
}

TEST_F(LandRequests, WhatIsClearedCostsItsToolAndMayLeaveAChest) {
    EXPECT_EQ(Clear(0, "bush_1"), Builds::MISMATCHED_BID);
    EXPECT_EQ(Clear(4, "mill"), Builds::MISMATCHED_BID);
    EXPECT_EQ(Clear(1, "small_tree_3"), Regions::INSUFFICIENT_PLAYER_LEVEL);
    const std::int64_t xp = Has("xp");
    EXPECT_EQ(Clear(0, "small_stone_1"), 0);
    EXPECT_EQ(Has("pickaxe"), 0);
    EXPECT_EQ(Has("xp"), xp + 4);
    const auto chest = Player()->Builds.back();
    EXPECT_EQ(chest->Type, "bronze_chest");
    EXPECT_EQ(chest->X, 44);
    EXPECT_EQ(SlotUtils::SlotsOf(*Player(), chest->Id).size(), 1u);
    EXPECT_EQ(Clear(2, "small_stone_1"), NOT_ENOUGH);
    EXPECT_EQ(Clear(1, "autoGrass"), 0) << "it costs nothing";
    EXPECT_EQ(Count("autoGrass"), 0);
}

TEST_F(LandRequests, GrassHasALimitATimeAndNeedsFreeCells) {
    using Tiles = std::vector<Requests::TilePoint>;
    EXPECT_EQ(Ask(Requests::BuildCreateGrass{{{45, -15}}, "bush_1"}), REFUSED);
    EXPECT_EQ(Ask(Requests::BuildCreateGrass{{{45, -15}}, "sprinkleGrass"}), Builds::NO_SPRINKLER_FOR_GRASS);
    EXPECT_EQ(Ask(Requests::BuildCreateGrass{Tiles(9, {45, -15}), "autoGrass"}), Builds::GRASS_LIMIT_EXCEEDED);
    EXPECT_EQ(Ask(Requests::BuildCreateGrass{{{45, -15}, {45, -15}}, "autoGrass"}), Regions::AREA_IS_OCCUPIED);
    EXPECT_EQ(Ask(Requests::BuildCreateGrass{{{45, -15}, {52, -22}}, "autoGrass"}), Regions::AREA_IS_OCCUPIED);
    EXPECT_EQ(Count("autoGrass"), 1) << "if one cell is taken, none is planted";
    EXPECT_EQ(Ask(Requests::BuildCreateGrass{{{45, -15}, {46, -15}}, "autoGrass"}), 0);
    EXPECT_EQ(Count("autoGrass"), 3);
    EXPECT_EQ(Ask(Requests::BuildCreateGrass{{{47, -15}}, "autoGrass"}), Builds::GRASS_SPEED_EXCEEDED);
}
