#include "FarmTest.h"
#include "game/core/GoTo.h"
#include "game/core/Session.h"
#include "game/core/Stage.h"
#include "game/map/ArrowAlert.h"
#include "game/map/GoToRules.h"
#include "records/Progress.h"
#include "records/Slots.h"
#include "records/static/Farm.h"

namespace {

struct GoToTest : FarmTest {
    void Sow(const Net::AuthResponse::Build& field, const char* product, std::int64_t secondsLeft) {
        auto slot = std::make_shared<Net::AuthResponse::PlayerSlot>();
        slot->Id = ++player.Service.IndexId, slot->Bid = field.Id, slot->Pid = product;
        if (slot->Pid.size()) slot->StartTime = kNow + secondsLeft - 100, slot->Duration = 100;
        player.Slots.push_back(slot);
    }
    // Whether the view ends at this building.
    bool LeadsTo(const Net::AuthResponse::Build& build) {
        play.Wait(5);
        const BuildingView& view = ViewOf(build);
        return (view.Host().WorldPosition().xy() + view.CenterObject.xy() - Cam().Host().Position().xy()).Length() < 2;
    }
    void Go(const char* product) { ProjectUtils::GoToProduceProduct(*Session::Config()->FindProduct(product)); }
};

}  // namespace

TEST_F(GoToTest, LeadsToTheRipeFieldThenTheGrowingThenAFreeOne) {
    auto &growing = Add("field", 46, -20), &ripe = Add("field", 58, -20), &free = Add("field", 52, -9);
    Sow(growing, "wheat", 50), Sow(ripe, "wheat", -50), Sow(free, "", 0);
    Open();
    Go("wheat");
    EXPECT_TRUE(LeadsTo(ripe));
    Go("corn");
    EXPECT_TRUE(LeadsTo(free));
}

TEST_F(GoToTest, LeadsToATreeThatStillBears) {
    auto &bare = Add("apple_tree", 46, -20), &growing = Add("apple_tree", 58, -20), &ripe = Add("apple_tree", 52, -9);
    Sow(bare, "", 0), Sow(growing, "apple", 50), Sow(ripe, "apple", -50);
    player.Slots.front()->Count = 3;
    Open();
    Go("apple");
    EXPECT_TRUE(LeadsTo(ripe));
}

TEST_F(GoToTest, LeadsToTheWorkshopThatHasNothingToDo) {
    for (int i = 0; i < 6; ++i) {
        auto& busy = Add("juice_press", 44 + 2 * i, -20);
        Sow(busy, "apple_juice", 500), Sow(busy, "", 0);
    }
    auto& idle = Add("juice_press", 56, -12);
    Sow(idle, "", 0);
    Open();
    Go("apple_juice");
    EXPECT_TRUE(LeadsTo(idle));
    player.Slots.front()->StartTime -= 1000;
    Go("apple_juice");
    EXPECT_FALSE(LeadsTo(idle)) << "another press has finished juice";
    EXPECT_TRUE(ProjectUtils::CanGoToBuildingWithBuildingId("juice_press"));
    EXPECT_TRUE(LeadsTo(idle));
}

TEST_F(GoToTest, LeadsToTheYardThatHasAnimals) {
    auto& hens = Add("hen_house", 46, -20);
    Add("hen_house", 56, -12);
    Sow(hens, "egg", 500), Sow(hens, "", 0);
    Open();
    Go("egg");
    EXPECT_TRUE(LeadsTo(hens));
}

TEST_F(GoToTest, LeadsToWhateverGrassIsLeft) {
    auto& lush = Add("sprinkleGrass", 46, -10);
    Add("mill", 48, -18);
    Add("autoGrass", 48, -15);  // hidden by the mill
    Open();
    Go("weed");
    EXPECT_TRUE(LeadsTo(lush));
}

TEST_F(GoToTest, OffersTheShopWhereTheBuildingIsMissing) {
    std::string shop;
    GoTo::Shop = [&](const Net::Static::BuildData& kind) { shop = kind.Id; };
    auto& site = Add("buildsite_3", 50, -15);
    Sow(site, "dairy", 500);
    Open();
    Go("bread");
    EXPECT_EQ(shop, "bakery");
    shop.clear();
    Go("wheat");
    EXPECT_EQ(shop, "") << "no field at all: nothing happens";
    Go("cheese");
    EXPECT_TRUE(LeadsTo(site)) << "where it is being built";
    EXPECT_EQ(shop, "");
    GoTo::Shop = nullptr;
}

TEST_F(GoToTest, UnderstandsTheNamesThatTasksUse) {
    auto &tree = Add("small_tree_1", 46, -20), &pier = Add("pier_repair", 46, 3), &tunnel = Add("tunnel_road_repair", 70, -20);
    player.Level = 30;
    Open();
    EXPECT_TRUE(ProjectUtils::CanGoToBuildingWithBuildingId("tree"));
    EXPECT_TRUE(LeadsTo(tree));
    EXPECT_TRUE(ProjectUtils::CanGoToBuildingWithBuildingId("pier"));
    play.Wait(2);
    EXPECT_FALSE(Stage::IsFree()) << "no dialog may open before the player has seen the pier";
    EXPECT_TRUE(LeadsTo(pier)) << "it still has to be repaired";
    for (const char* word : {"tunnel", "tunnel_road"}) {
        EXPECT_TRUE(ProjectUtils::CanGoToBuildingWithBuildingId(word)) << word;
        EXPECT_TRUE(LeadsTo(tunnel)) << "tasks call it by either name";
        EXPECT_TRUE(ProjectUtils::CanGoToBuildingWithBuildingId("pier"));
        EXPECT_TRUE(LeadsTo(pier));
    }
    EXPECT_FALSE(ProjectUtils::CanGoToBuildingWithBuildingId("chest"));
    EXPECT_FALSE(ProjectUtils::CanGoToBuildingWithBuildingId("market"));
}

TEST_F(GoToTest, LeadsToTheVisitorWhoStillWaits) {
    Add("lucas", 52, 6);
    auto& irma = Add("irma", 69, 6);
    for (const char* visitor : {"lucas", "irma"}) {
        auto order = std::make_shared<Net::AuthResponse::Order>();
        order->Id = ++player.Service.IndexId, order->Build = order->Customer = visitor;
        player.Orders.push_back(order);
    }
    player.Orders.front()->Recreate = {kNow - 50, 500};
    Open();
    EXPECT_TRUE(ProjectUtils::CanGoToBuildingWithBuildingId("lucas"));
    EXPECT_TRUE(LeadsTo(irma));
}

TEST_F(GoToTest, PointsWithOneArrowHoweverOftenItIsAsked) {
    auto &ruin = Add("mine_repair", 46, -20), &visitor = Add("lucas", 58, -20);
    Open();
    for (const auto* place : {&ruin, &visitor, &visitor}) {
        EXPECT_TRUE(ProjectUtils::CanGoToBuildingWithBuildingId(place->Type));
        play.Wait(1);
        EXPECT_EQ(ViewOf(*place).Host().AllInChildren<ArrowAlert>().size(), 1u) << place->Type;
    }
}

TEST_F(GoToTest, LeadsToLandForSaleWhereTheOwnIsCleared) {
    Add("apple_tree", 46, -20);  // planted trees are the last choice
    Open();
    const auto isAtWild = [&] {
        play.Wait(5);
        return std::ranges::any_of(TheGame().NotOpenedBuildings, [](const Ref<Building>& building) {
            return (building->View.Host().WorldPosition().xy() - Cam().Host().Position().xy()).Length() < 3;
        });
    };
    EXPECT_TRUE(ProjectUtils::CanGoToTaskCamRule(*Session::Config()->FindTask("clear_land")));
    EXPECT_TRUE(isAtWild());
    EXPECT_TRUE(ProjectUtils::CanGoToProductCamRule(*Session::Config()->FindProduct("hammer"))) << "from a chest";
    EXPECT_TRUE(isAtWild());
    EXPECT_FALSE(ProjectUtils::CanGoToTaskCamRule(*Session::Config()->FindTask("harvest_crops"))) << "fields aren't wild plants";
}

TEST_F(GoToTest, LeadsOnlyToAChestThatMayContainTheProduct) {
    for (const auto& region : Session::Config()->RegionDatas) player.Regions.push_back(region.Id);
    Add("bronze_chest", 46, -20);
    Open();
    for (const auto& [product, mayLie] : {std::pair("hammer", true), {"deed", true}, {"dynamite_barrel", false}})
        EXPECT_EQ(ProjectUtils::CanGoToProductCamRule(*Session::Config()->FindProduct(product)), mayLie) << product;
}

TEST_F(GoToTest, LeadsToPlantedTreesWhereAllLandIsCleared) {
    for (const auto& region : Session::Config()->RegionDatas) player.Regions.push_back(region.Id);
    auto& tree = Add("apple_tree", 46, -20);
    Open();
    EXPECT_TRUE(ProjectUtils::CanGoToTaskCamRule(*Session::Config()->FindTask("clear_land")));
    EXPECT_TRUE(LeadsTo(tree));
}

TEST_F(GoToTest, TheArrowWaitsUntilTheViewHasArrived) {
    auto &near = Add("lucas", 46, -20), &far = Add("lighthouse_repair", 74, 30);
    Open();
    for (const auto* place : {&near, &far}) {
        EXPECT_TRUE(ProjectUtils::CanGoToBuildingWithBuildingId(place->Type));
        play.Until("the place", [] { return !Cam().IsFlying(); });
        play.Wait(2);
        EXPECT_EQ(ViewOf(*place).Host().AllInChildren<ArrowAlert>().size(), 1u) << place->Type;
        EXPECT_FALSE(Stage::IsFree()) << "nothing opens over the place";
        play.Wait(2);
        EXPECT_EQ(ViewOf(*place).Host().AllInChildren<ArrowAlert>().size(), 0u) << place->Type;
    }
}
