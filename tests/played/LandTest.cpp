#include "FarmContent.h"
#include "PlayedTest.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/land/RegionUtils.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingMover.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/CursorBuild.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Slots.h"

namespace {

// The yard, region _0, with some things to clear. The orchard beside it, region _1, is for sale.
struct LandTest : PlayedTest {
    void Open() {
        content.emplace(farm);
        OpenServer(0, content->Path);
        EnterFarm();
    }
    static Building* At(std::int64_t x, std::int64_t y) {
        const BuildingView* view = Map().ViewAt(CoordUtils::DataToGrid(x, y));
        return view ? view->Owned() : nullptr;
    }
    // Buys the orchard and closes its window, while no request reaches the server.
    void BuyLandWithoutConnection() {
        Tap("cell 42,-16");
        isCutOff = true;
        Tap("ButtonBuyBoth");
        Wait(0.3f);
        Key("Escape");
        Until("the window to close", [] { return !DialogSystem::IsOpen("DialogBuyRegion"); });
    }
    static std::string KindAt(std::int64_t x, std::int64_t y) { return At(x, y) ? At(x, y)->Type() : ""; }
    static MapGrid& Map() { return *Game::Here()->Map; }
    static bool IsFree(std::int64_t x, std::int64_t y) { return Map().CanBuildHere(CoordUtils::DataToGrid(x, y)); }

    NewPlayer farm{
        .Level = 4,
        .Consums = {{"coins", 450}, {"ruby", 3}, {"axe", 1}, {"pickaxe", 1}, {"map_piece", 1}, {"stake", 1}, {"deed", 1}},
        .Custom = {{"barnCapacity", 75}, {"siloCapacity", 75}, {"barnFilled", 5}},
        .CustomNow = {"autoGrassTimer", "giftTimer"},
        .Builds = {{46, -15, "small_stone_1"}, {48, -15, "bush_1"}, {50, -15, "autoGrass"}, {52, -15, "old_fence"}}};
    std::optional<FarmContent> content;
};

}  // namespace

TEST_F(LandTest, AnOrchardIsBoughtInTwoParts) {
    Open();
    Tap("alert");  // the bubble above the sign, because the player can pay the price
    Tap("ButtonBuyForResources");
    Until("the first part to be paid", [&] { return Sees("ResourcesPaid"); });
    EXPECT_EQ(Amount("deed"), 0);
    EXPECT_FALSE(IsFree(32, -14));
    EXPECT_EQ(KindAt(42, -16), "sell_plate");
    UntilAnswered();

    Reopen();
    Until("farm");
    const Vec2 ribbon{0, -17};  // the barrier's ribbon hangs above the middle of its cell
    Tap(PointOf("cell 42,-12") + ribbon);
    Until("the window", [&] { return Sees("ButtonBuyForCoins"); });
    EXPECT_FALSE(Sees("ButtonBuyForResources")) << "that part is paid";
    const Vec2 pay = PointOf("ButtonBuyForCoins");
    Tap(pay);
    Tap(pay);
    Until("the land", [&] { return IsFree(32, -14); });
    EXPECT_EQ(Amount("coins"), 50);
    EXPECT_EQ(KindAt(42, -16) + KindAt(42, -13) + KindAt(42, -12), "") << "sign, lock and barrier";
    EXPECT_FALSE(DialogSystem::IsOpen("DialogBuyRegion"));
    const Building* tree = At(33, -19);
    ASSERT_TRUE(tree);
    EXPECT_TRUE(Buildings::Find(Player(), tree->Id())) << "it is the player's";
    ASSERT_TRUE(tree->FirstSlot());
    EXPECT_TRUE(SlotUtils::InProgress(*tree->FirstSlot(), GameClock::Now())) << "and its fruit is growing";
}

// Other tables may put any building on land that is for sale.
TEST_F(LandTest, ABuildingOnLandForSaleOffersTheLandUntilItIsBought) {
    content.emplace(farm);
    content->SetAfter("regionDatas", R"({"x": 31, "y": -15, "type": )", R"("cow_house")");
    content->SetAfter("regionDatas", R"({"x": 39, "y": -22, "type": )", R"("bakery")");
    content->SetAfter("regionDatas", R"({"x": 40, "y": -15, "type": )", R"("bench")");
    OpenServer(0, content->Path);
    EnterFarm();
    for (const char* kind : {"cow_house", "bakery", "bench"}) {
        Tap(kind);
        Until(kind, [] { return DialogSystem::IsOpen("DialogBuyRegion"); });
        Tap("DialogBuyRegion/ButtonClose");
        Wait(1);
    }
    Tap("bench");
    Tap("ButtonBuyBoth");
    Until("the land", [&] { return !DialogSystem::IsOpen("DialogBuyRegion"); });
    Wait(3);
    Tap("cow1");
    Until("the cows' panel", [] { return PanelSystem::IsOpen("PanelActions"); });
}

TEST_F(LandTest, AfterAMissingPaymentThePlayerMayTryAgain) {
    Open();
    ProjectUtils::RemoveConsum("deed", 1);
    ProjectUtils::RemoveConsum("coins", 100);
    Tap("cell 42,-16");
    for (const char* button : {"ButtonBuyForResources", "ButtonBuyForCoins", "ButtonBuyBoth", "ButtonBuyForResources"}) {
        Tap(button);
        Until("the offer", [] { return DialogSystem::IsOpen("DialogBuyItem"); });
        Tap("DialogBuyItem/ButtonClose");
        Wait(1);
    }
    ProjectUtils::AddConsum("deed", 1);
    ProjectUtils::AddConsum("coins", 100);
    Tap("ButtonBuyBoth");
    Until("the land", [&] { return IsFree(32, -14); });
}

TEST_F(LandTest, AStoneLeavesItsChest) {
    Open();
    Tap("cell 46,-15");
    Tap("pickaxe");
    Until("the chest", [&] { return KindAt(46, -15) == "bronze_chest"; });
    const std::int64_t chest = At(46, -15)->Id();
    EXPECT_EQ(Amount("pickaxe"), 0);
    UntilAnswered();
    Wait(3);
    Reopen();
    Until("farm");
    EXPECT_EQ(KindAt(46, -15), "bronze_chest");
    EXPECT_EQ(At(46, -15)->Id(), chest);

    Tap("cell 50,-15");
    Until("the grass to be gone", [&] { return KindAt(50, -15).empty(); });
    UntilAnswered();
    EXPECT_EQ(Amount("weed"), 1);
    EXPECT_TRUE(IsFree(50, -15));
}

TEST_F(LandTest, ARefusedClearingGivesBackExactlyWhatItTook) {
    Open();
    ProjectUtils::AddConsum("shovel", 3);  // the server knows of none
    At(52, -15)->As<ICanRemoved>()->Remove();
    EXPECT_EQ(Amount("shovel"), 2);
    EXPECT_TRUE(At(52, -15)->IsRemoveNow);
    Until("the refusal", [] { return !At(52, -15)->IsRemoveNow; });
    EXPECT_EQ(Amount("shovel"), 3);
    EXPECT_EQ(KindAt(52, -15), "old_fence");
    ProjectUtils::RemoveConsum("shovel", 3);
    Player().Consums.erase("shovel");
}

TEST_F(LandTest, ThePresentKeepsItsPlaceAndIsGivenOnce) {
    farm.Custom["giftTimer"] = 1;
    farm.CustomNow = {"autoGrassTimer"};
    Open();
    const auto box = [] { return BuildingUtils::GetBuildingByType("my_gift_box"); };
    Until("the present", [&] { return box() != nullptr; });
    const auto place = std::pair(box()->DynamicData->X, box()->DynamicData->Y);
    Reopen();
    Until("farm");
    Until("the same present", [&] { return box() != nullptr; });
    EXPECT_EQ(std::pair(box()->DynamicData->X, box()->DynamicData->Y), place);
    Wait(1.5f);
    const Vec2 point = PointOf("my_gift_box");
    Tap(point);
    Tap(point);
    Until("the box to be gone", [&] { return !box(); });
    UntilAnswered();
    Wait(2);
    EXPECT_FALSE(box()) << "the next present comes later";
    EXPECT_NEAR(double(ProjectUtils::GetPlayerCustomLong(Custom::GiftTimer)), double(GameClock::Now()), 6);
    std::int64_t presents = 0;
    for (const auto& [type, amount] : Player().Drops) presents += amount > 0;
    EXPECT_EQ(presents, 1) << "two taps, one present";
}

TEST_F(LandTest, GrassGrowsWhileThePlayerIsAway) {
    farm.Custom["autoGrassTimer"] = 1;
    farm.CustomNow = {"giftTimer"};
    Open();
    const auto tufts = [] { return BuildingUtils::GetBuildingsByType("autoGrass"); };
    Until("the grass", [&] { return tufts().size() == 8; });  // one of them was there before
    UntilAnswered();
    for (const Building* tuft : tufts()) EXPECT_FALSE(IsFree(tuft->DynamicData->X, tuft->DynamicData->Y));
    Wait(601);
    EXPECT_EQ(tufts().size(), 8u) << "that is the limit";
    UntilAnswered();
}

TEST_F(LandTest, TheSprinklerAndTheBeesWorkWhileThePlayerIsAway) {
    farm.Custom["sprinkleGrassTimer"] = farm.Custom["nectarTimer"] = 1;
    farm.Builds.insert(farm.Builds.end(), {{55, -12, "sprinkle"}, {50, -20, "hive"}, {52, -20, "honey_bush"}});
    Open();
    const auto tufts = [] { return BuildingUtils::GetBuildingsByType("sprinkleGrass"); };
    Until("the grass", [&] { return tufts().size() == 10; });
    for (const Building* tuft : tufts()) {
        EXPECT_LE(std::abs(tuft->DynamicData->X - 55), 4);
        EXPECT_LE(std::abs(tuft->DynamicData->Y + 12), 4);
    }
    const auto hive = BuildingUtils::GetBuildingByType("hive")->FirstSlot(),
               bush = BuildingUtils::GetBuildingByType("honey_bush")->FirstSlot();
    EXPECT_EQ(hive->Count, SlotUtils::GetNectarNeeded(*Session::Config()));
    EXPECT_EQ(bush->Count, hive->Count);
    Wait(250);  // the hive is full, and the game and the server must still count the bees' time alike
    UntilAnswered();
}

TEST_F(LandTest, ASprinklerGrowsNoGrassBehindABuilding) {
    farm.Custom["sprinkleGrassTimer"] = 1;
    farm.Builds = {{50, -14, "sprinkle"}, {48, -18, "mill"}};
    content.emplace(farm);
    content->SetConst("sprinkleGrassLimit", "64");  // enough for all cells around it
    OpenServer(0, content->Path);
    EnterFarm();
    Until("the grass", [] { return KindAt(50, -13) == "sprinkleGrass"; });
    for (const int x : {47, 48}) EXPECT_EQ(KindAt(x, -15), "") << "the player could never cut it there";
}

TEST_F(LandTest, GrassBehindABuildingDoesNotCountForTheLimit) {
    farm.Custom["autoGrassTimer"] = 1;
    farm.CustomNow = {"giftTimer"};
    farm.Builds = {{48, -18, "mill"}, {47, -15, "autoGrass"}, {48, -15, "autoGrass"}};
    content.emplace(farm);
    content->SetConst("autoGrassLimit", "2");
    OpenServer(0, content->Path);
    EnterFarm();
    Until("grass that can be cut", [] { return BuildingUtils::GetBuildingsByType("autoGrass").size() == 4; });
}

TEST_F(LandTest, TreesOnNewLandCountForTheLimitOfTrees) {
    farm.Consums["coins"] = 900;
    Open();
    UntilAnswered();
    const auto buyTree = [] {
        Game& game = *Game::Here();
        ASSERT_TRUE(game.Mover->TryBuyBuilding(*BuildingUtils::GetBuildData("apple_tree")));
        game.Mover->ApplyMoveBuilding();
    };
    isCutOff = true;
    const auto* orchard = Session::Config()->FindRegion("_1");
    RegionUtils::Unlock(*orchard, {true, true}, {}, {});
    buyTree();
    Wait(3);
    isCutOff = false;
    Until("the land", [&] { return IsFree(32, -14); });
    UntilAnswered();
    Wait(1);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogAlfredError")) << "it has more trees than a farmer of this level may buy";
    EXPECT_EQ(Amount("coins"), 900 - orchard->Price.Amount);
}

TEST_F(LandTest, ALateAnswerForLandClosesNothing) {
    farm.Consums["coins"] = 900;
    Open();
    BuyLandWithoutConnection();
    ASSERT_TRUE(Game::Here()->Mover->TryBuyBuilding(*BuildingUtils::GetBuildData("bench")));
    Wait(1);
    Game::Here()->CursorBuild->MoveTo(*Map().GetCellCoordinates(CoordUtils::DataToGrid(32, -14)));
    const Vec2 before = CameraPosition();
    isCutOff = false;
    Until("the land", [&] { return IsFree(32, -14); });
    Wait(1);
    EXPECT_TRUE(Sees("ButtonOK"));
    EXPECT_EQ(CameraPosition(), before);
    EXPECT_TRUE(Game::Here()->CursorBuild->CanBuildHere()) << "the new land counts at once, not only after the next movement";
    Tap("ButtonCancel");
}

TEST_F(LandTest, ALateAnswerDoesNotMoveTheViewBackToTheLand) {
    Open();
    BuyLandWithoutConnection();
    Wait(2);
    Drag({500, 500}, {900, 300}, 0.3f);
    Wait(1);
    const Vec2 before = CameraPosition();
    isCutOff = false;
    Until("the land", [&] { return IsFree(32, -14); });
    Wait(1);
    EXPECT_LT((CameraPosition() - before).Length(), 0.1f);
}

TEST_F(LandTest, TheReopenedOfferClosesWhenTheLandArrives) {
    Open();
    BuyLandWithoutConnection();
    Tap("cell 42,-16");
    Until("the offer", [] { return DialogSystem::IsOpen("DialogBuyRegion"); });
    isCutOff = false;
    Until("the land", [&] { return IsFree(32, -14); });
    Wait(1);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogBuyRegion"));
}
