#include "records/Buildings.h"
#include "records/Slots.h"
#include "records/requests/Buildings.h"
#include "rules/Slots.h"
#include "server/FarmServer.h"

namespace {

using namespace ErrorConsts;

// The yard has 17 x 15 cells from 44, -22. A mill stands in its corner.
struct BuildingRequests : testing::Test, FarmServer {
    BuildingRequests()
        : FarmServer({.Level = 7,
                      .Consums = {{"coins", 1000}, {"ruby", 9}, {"hedge", 1}},
                      .Builds = {{44, -22, "mill"}, {58, -22, "guest_house"}}}) {}
};

TEST_F(BuildingRequests, ANewBuildingCostsItsPriceAndNumbersItsSlots) {
    const std::int64_t last = Player()->Service.IndexId;
    EXPECT_EQ(Ask(Requests::BuildBuy{50, -22, "apple_tree"}), 0);
    EXPECT_EQ(Ask(Requests::BuildBuy{51, -22, "bakery"}), 0);
    EXPECT_EQ(Has("coins"), 1000 - 100 - 150);
    const auto player = Player();
    ASSERT_EQ(player->Builds.size(), 4u);
    const auto &tree = *player->Builds[2], &site = *player->Builds[3];
    EXPECT_EQ(tree.Id, last + 1);
    EXPECT_EQ(SlotUtils::SlotsOf(*player, tree.Id).at(0)->Id, last + 2);
    EXPECT_EQ(site.Type, "buildsite_3");
    EXPECT_EQ(site.Id, last + 3);
    const auto slot = SlotUtils::SlotsOf(*player, site.Id).at(0);
    EXPECT_EQ(slot->Pid, "bakery");
    EXPECT_EQ(slot->StartTime, mate.now);
    EXPECT_EQ(slot->Duration, 180);

    EXPECT_EQ(Ask(Requests::BuildBuy{54, -22, "hedge"}), 0);
    EXPECT_EQ(Has("coins"), 750) << "one was stored";
    EXPECT_EQ(Ask(Requests::BuildBuy{55, -22, "hedge"}), 0);
    EXPECT_EQ(Has("coins"), 720);
    EXPECT_EQ(Has("hedge"), 0);
    EXPECT_EQ(Ask(Requests::BuildsPickupDecor{{.Bid = Player()->Builds.back()->Id, .T = "hedge"}}), 0);
    EXPECT_EQ(Has("hedge"), 1);
    EXPECT_EQ(Player()->Builds.size(), 5u);
}

TEST_F(BuildingRequests, AreRefusedWhereNothingMayStand) {
    const std::int64_t mill = Player()->Builds[0]->Id, house = Player()->Builds[1]->Id;
    struct Case {
        const char* why;
        std::int32_t code, expected;
    };
    const std::string before = ToJson(*Player());
    const Case cases[] = {
        {"no such kind", Ask(Requests::BuildBuy{50, -15, "castle"}), Builds::NO_BUILDING_INFO},
        {"above the level", Ask(Requests::BuildBuy{50, -15, "jam_kitchen"}), Builds::NO_LEVEL_PRICE_FOR_BUILDING},
        {"one is all there is", Ask(Requests::BuildBuy{50, -15, "mill"}), Builds::BUILDING_LIMIT_REACHED},
        {"not for sale", Ask(Requests::BuildBuy{50, -15, "bronze_chest"}), Builds::BUILDING_NOT_SALABLE},
        {"its season is long over", Ask(Requests::BuildBuy{50, -15, "maypole"}), Builds::BUILDING_NOT_SALABLE_OUTSIDE_SEASON},
        {"too dear", Ask(Requests::BuildBuy{50, -15, "golden_tree"}), NOT_ENOUGH},
        {"the mill stands there", Ask(Requests::BuildBuy{46, -20, "apple_tree"}), Regions::AREA_IS_OCCUPIED},
        {"half of it lies outside the yard", Ask(Requests::BuildBuy{59, -9, "bakery"}), Regions::REGION_IS_UNAVAILABLE},
        {"beyond all maps", Ask(Requests::BuildBuy{INT64_MAX, INT64_MIN, "apple_tree"}), Regions::REGION_IS_UNAVAILABLE},
        {"no such building", Ask(Requests::BuildsMove{50, -15, 12345}), Builds::NO_SUCH_BUILDING},
        {"this kind can't be moved", Ask(Requests::BuildsMove{50, -15, house}), Builds::BUILDING_IS_NOT_MOVABLE},
        {"onto the guest house", Ask(Requests::BuildsMove{57, -21, mill}), Regions::AREA_IS_OCCUPIED},
        {"out of the yard", Ask(Requests::BuildsMove{43, -22, mill}), Regions::REGION_IS_UNAVAILABLE},
        {"no decoration", Ask(Requests::BuildsPickupDecor{{.Bid = mill, .T = "mill"}}), Builds::MISMATCHED_BID},
    };
    for (const Case& one : cases) EXPECT_EQ(one.code, one.expected) << one.why;
    EXPECT_EQ(ToJson(*Player()), before);
    EXPECT_EQ(Ask(Requests::BuildsMove{45, -22, mill}), 0) << "a building may overlap its own old place";
    EXPECT_EQ(Player()->Builds[0]->X, 45);
}

}  // namespace
