#include "FarmContent.h"
#include "PlayedTest.h"
#include "engine/Moments.h"
#include "game/building/BuildsiteBehaviour.h"
#include "game/building/DialogStorage.h"
#include "game/core/Inventory.h"
#include "game/core/Session.h"
#include "game/map/BuildingUtils.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "game/net/Operation.h"
#include "game/ui/DialogSystem.h"
#include "records/Buildings.h"
#include "records/Slots.h"

namespace {

// A farm with things to build, to repair, to fill and to store.
struct BuildingTest : PlayedTest {
    BuildingTest() {
        OpenServer(0, content.Path);
        EnterFarm();
    }
    static Game& TheGame() { return *Game::Here(); }
    static Building* The(std::string_view kind) { return BuildingUtils::GetBuildingByType(kind); }

    FarmContent content{
        {.Level = 7,
         .Consums =
             {{"coins", 5000}, {"ruby", 50}, {"egg", 33}, {"nail", 3}, {"plank", 4}, {"hammer", 1}, {"paint", 5}, {"brick", 3}},
         .Custom = {{"barnLevel", 1}, {"siloLevel", 1}, {"barnFilled", 49}},
         .Builds = {{46, -18, "buildsite_2", "juice_press", 40},
                    {45, -13, "barn"},
                    {51, -13, "silo_repair"},
                    {55, -13, "bot_store_repair"},
                    {50, -18, "lighthouse_repair"},
                    {.X = 47, .Y = -22, .Type = "mill", .Produce = "sugar", .Slots = 2},
                    {56, -16, "white_fence"},
                    {57, -16, "white_fence"}}}};
};

}  // namespace

TEST_F(BuildingTest, ASiteIsFinishedOutOfSight) {
    EXPECT_TRUE(The("buildsite_2")->As<BuildsiteBehaviour>()->IsInProgress());
    Wait(41);
    Reopen();
    Until("farm");
    const Ref site = The("buildsite_2")->As<BuildsiteBehaviour>();
    Frames(2);
    EXPECT_TRUE(site->IsComplete()) << "it was ready before the farm opened";

    Tap("buildsite_2");
    Tap("DialogSiteRepair/ButtonRepair");
    Tap("DialogBuyItem/ButtonClose");
    Wait(1);
    Tap("DialogSiteRepair/ButtonRepair");
    Wait(1);
    Tap("DialogBuyItem/BtnRuby");
    Until("the window to close", [] { return !DialogSystem::IsOpen("DialogSiteRepair"); });
    EXPECT_EQ(Amount("bolt"), 0) << "bought, and used for the site";
    TheGame().CamController->GoToZoomBySize({60, 0}, -1);
    site->Activate();
    EXPECT_FALSE(DialogSystem::IsOpen("DialogSiteRepair")) << "the site is already being finished";
    Until("the building", [&] { return The("juice_press"); });
    EXPECT_FALSE(site);
    EXPECT_EQ(The("juice_press")->Slots.size(), 3u);
    EXPECT_EQ(TheGame().Map->ViewAt(CoordUtils::DataToGrid(46, -18)), &The("juice_press")->View);
}

TEST_F(BuildingTest, ALateAnswerForASiteClosesNoOtherPanel) {
    const auto slot = The("buildsite_2")->FirstSlot();
    isCutOff = true;
    The("buildsite_2")->As<ICanAxelerated>()->AdvAxelerate();
    Tap("silo_repair");
    Until("the silo's tool", [&] { return Sees("PanelActions/brush"); });
    isCutOff = false;
    Until("the answer", [&] { return slot->AdvCounter > 0; });
    EXPECT_TRUE(Sees("PanelActions/brush"));
}

TEST_F(BuildingTest, LeavingWhileASiteIsFinishedReturnsTheMaterials) {
    const std::int64_t other = MakeFriend();
    Wait(41);
    Tap("buildsite_2");
    Tap("DialogSiteRepair/ButtonRepair");
    Wait(1);
    Tap("DialogBuyItem/BtnRuby");
    Until("the balloons", [] { return !DialogSystem::IsOpen("DialogSiteRepair"); });
    EXPECT_EQ(Amount("bolt"), 0);
    Visit(other);
    GoHome();
    Until("the site", [] { return !Session::OnFriendFarm() && The("buildsite_2"); });
    EXPECT_GT(Amount("bolt"), 0);
}

TEST_F(BuildingTest, AToolIsReleasedWhenItsObjectIsGone) {
    Tap("silo_repair");
    Wait(1);
    Press(PointOf("PanelActions/brush"));
    MoveTo(PointOf("silo_repair"), 0.3f);
    Until("the silo", [&] { return The("silo"); });
    Wait(0.5f);  // the finger is still held down
    Release();
    EXPECT_EQ(TheGame().GameMode, GameMode::Normal);
}

TEST_F(BuildingTest, BrokenBuildingsAreRepaired) {
    Tap("bot_store_repair");
    Tap("ButtonRepair");
    Until("the shop", [&] { return The("bot_store"); });
    EXPECT_EQ(Amount("paint"), 3);
    EXPECT_EQ(Amount("coins"), 4300);

    Inventory::Windows::StorageIsFull(StorageType::Silo);
    Tap("DialogStorageIsFull/ButtonUpgrade");
    Until("the brush", [&] { return Sees("PanelActions/brush"); });
    Wait(1);  // the camera moves to the silo
    Tap("PanelActions/brush");
    Until("the silo", [&] { return The("silo"); });
    Inventory::Windows::StorageIsFull(StorageType::Silo);
    Tap("DialogStorageIsFull/ButtonUpgrade");
    Until("the silo's window", [] { return DialogSystem::IsOpen("DialogStorage"); });
    EXPECT_EQ(TextOf("DialogStorage/Title"), "Silo");
}

TEST_F(BuildingTest, ARefusedRepairCostsNothing) {
    Player().Level = 12;  // the server knows the real level and refuses
    Tap("lighthouse_repair");
    Tap("ButtonRepair");
    Until("the refusal", [] { return DialogSystem::IsOpen("DialogAlfredError"); });
    EXPECT_EQ(Amount("coins"), 5000);
    EXPECT_EQ(Amount("paint"), 5);
    EXPECT_FALSE(The("lighthouse_repair")->IsRemoveNow);
    Player().Level = 7;
}

TEST_F(BuildingTest, AFullBarnLeadsToMoreRoom) {
    Tap("mill");
    Until("the sugar", [] { return Amount("sugar") == 1; });
    EXPECT_FALSE(DialogSystem::IsOpen("DialogStorageIsFull")) << "there was room for one";
    Tap("mill");
    Tap("DialogStorageIsFull/ButtonUpgrade");
    EXPECT_EQ(Amount("sugar"), 1);
    EXPECT_EQ(TextOf("DialogStorage/Capacity"), "50");

    Tap("DialogStorage/ButtonUpgrade");
    const Vec2 upgrade = PointOf("DialogStorageExtend/ButtonUpgrade");
    Tap(upgrade);
    Until("the room", [&] { return TextOf("DialogStorage/Capacity") == "100"; });
    EXPECT_EQ(Amount("hammer"), 0);
    const bool isSlow = Setting("SLOW", 0) > 0;  // by then the window has closed
    EXPECT_TRUE(isSlow || Sees("DialogStorageExtend/ButtonUpgrade")) << "it is still closing";
    Tap(upgrade);
    Wait(1);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogBuyItem")) << "a double tap asks for one upgrade";
    EXPECT_LT(PointOf("DialogStorage/brick").x, PointOf("DialogStorage/nail").x) << "a nail is used, so there are more bricks";
    Tap("DialogStorage/ButtonUpgrade");
    Tap("DialogStorageExtend/ButtonUpgrade");
    Until("the offer", [] { return DialogSystem::IsOpen("DialogBuyItem"); });
}

TEST_F(PlayedTest, AnOpenBarnShowsWhatChangesMeanwhile) {
    const std::vector<Net::AuthResponse::Consum> holds{{"buff_big_barn", 1}, {"hammer", 1}};
    FarmContent content({.Level = 7,
                         .Consums = {{"nail", 1}, {"plank", 1}},
                         .Custom = {{"barnLevel", 1}, {"barnFilled", 2}},
                         .Builds = {{45, -13, "barn"}, {.X = 50, .Y = -18, .Type = "box_chest", .Holds = holds}}});
    content.Write("buffDatas",
                  R"([{"id": "buff_big_barn", "type": "storage", "expirationType": "timer", "value": 0.5, "duration": 15}])");
    OpenServer(0, content.Path);
    EnterFarm();
    isCutOff = true;
    Tap("box_chest");
    Wait(1);
    Tap("barn");
    Tap("DialogStorage/ButtonUpgrade");
    EXPECT_EQ(TextOf("DialogStorageExtend/hammer"), "0/1");
    isCutOff = false;
    Until("the hammer", [] { return Amount("hammer") == 1; });
    EXPECT_EQ(TextOf("DialogStorageExtend/hammer"), "1/1");
    EXPECT_EQ(TextOf("DialogStorage/Capacity"), "75") << "a bonus was in the crate, too";
    Until("its end", [] { return Player().Buffs.empty(); });
    EXPECT_EQ(TextOf("DialogStorage/Capacity"), "50");
}

TEST_F(BuildingTest, AStorageWaitsOnlyForItsOwnUpgrade) {
    isCutOff = true;
    Tap("barn");
    Tap("DialogStorage/ButtonUpgrade");
    Tap("DialogStorageExtend/ButtonUpgrade");
    Tap("DialogStorage/ButtonClose");
    Wait(1);
    Tap("barn");
    Tap("DialogStorage/ButtonUpgrade");
    Wait(1);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogStorageExtend"));
    DialogSystem::Get<DialogStorage>()->ActivateSilo();
    Tap("DialogStorage/ButtonUpgrade");
    Until("the price of the silo", [&] { return Sees("DialogStorageExtend/bolt"); });
    isCutOff = false;
}

TEST_F(BuildingTest, AVisitorWithAFullBarnSeesOnlyTheirOwnStorage) {
    Visit(MakeFriend());
    if (!The("market")) {
        auto stall = std::make_shared<Net::AuthResponse::Build>();
        stall->Id = 1 << 20, stall->Type = "market";
        ASSERT_TRUE(TheGame().Map->Place(stall));
    }
    Inventory::Windows::StorageIsFull(StorageType::Barn);
    Until("the notice", [&] { return Sees("DialogStorageIsFull/ButtonUpgrade"); });
    EXPECT_FALSE(Sees("ButtonSell")) << "it would open the friend's stall";
    Tap("DialogStorageIsFull/ButtonUpgrade");
    Until("the player's goods", [&] { return Sees("DialogStorage/egg"); });
    EXPECT_FALSE(Sees("DialogStorage/ButtonUpgrade")) << "it can't be extended during a visit";
}

TEST_F(BuildingTest, RubiesFinishTheWaitOfASite) {
    Tap("buildsite_2");
    Tap("PanelSlotProcess/ButtonSkip");
    if (Sees("PanelSlotProcess/ButtonOK")) Tap("PanelSlotProcess/ButtonOK");
    UntilAnswered();
    EXPECT_TRUE(The("buildsite_2")->As<BuildsiteBehaviour>()->IsComplete());
    Tap("buildsite_2");
    Tap("DialogSiteRepair/ButtonClose");
    Wait(2);
    EXPECT_FALSE(The("buildsite_2")->IsRemoveNow);
}

TEST_F(BuildingTest, AFenceGoesIntoStorage) {
    Tap("white_fence");
    Tap("PanelActions/box");
    Until("the fence", [] { return Amount("white_fence") == 1; });
    EXPECT_EQ(BuildingUtils::GetBuildingsByType("white_fence").size(), 1u);
}

TEST_F(BuildingTest, ARestartWaitsForTheAnswerToARepair) {
    The("bot_store_repair")->As<ICanRemoved>()->Remove();
    Moments::Clear();
    Operations::Restart();
    EXPECT_TRUE(The("bot_store"));
    Until("farm");
    EXPECT_TRUE(The("bot_store"));
}
