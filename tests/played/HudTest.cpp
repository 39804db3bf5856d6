#include "FarmContent.h"
#include "PlayedTest.h"
#include "engine/Input.h"
#include "engine/draw/Collider.h"
#include "game/core/GameClock.h"
#include "game/core/Inventory.h"
#include "game/farm/FlyingItem.h"
#include "game/map/Act.h"
#include "game/map/ArrowAlert.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/MainCameraController.h"
#include "game/production/ProduceBehaviour.h"
#include "game/production/SlotUtils.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/Remark.h"
#include "rules/Slots.h"

namespace {

// Five portions of sugar wait in the mill. They bring 10 XP, and the player needs 9 more for level 2. The bakery is still at
// work.
struct HudTest : PlayedTest {
    FarmContent content{{.Consums = {{"xp", 3}, {"coins", 100}},
                         .Builds = {{.X = 46, .Y = -18, .Type = "mill", .Produce = "sugar", .Slots = 5},
                                    {.X = 51, .Y = -18, .Type = "bakery", .Produce = "bread", .SecondsLeft = 5000, .Slots = 1},
                                    {55, -12, "bronze_chest", "bronze_chest", 0},
                                    {46, -10, "field"}}}};
    HudTest() {
        OpenServer(0, content.Path);
        EnterFarm();
    }
    static void CollectAll() {
        auto* mill = BuildingUtils::GetBuildingByType("mill")->As<ProduceBehaviour>();
        for (const auto& slot : mill->Building.Slots) EXPECT_TRUE(mill->CollectSlot(slot));
    }
    static std::int64_t Flying(const std::string& type) { return Amount(type) - Landed(type); }
};

}  // namespace

TEST_F(HudTest, FlyingXpBringsOneLevelAndFinishesTheWork) {
    CollectAll();
    Until("the XP in the air", [] { return Flying("xp") == 10; });
    EXPECT_EQ(Landed("sugar"), 0) << "goods count only when they have landed";
    EXPECT_EQ(TextOf("ExpLevel"), "1");
    isCutOff = true;
    Tap("ButtonTake");
    Until("the request for the level", [] { return IsAsked("levelUp"); });
    Building& bakery = *BuildingUtils::GetBuildingByType("bakery");
    const auto bread = bakery.Slots[0];
    bool isAccelerated = true;
    SlotUtils::Accelerate(bread, bakery, [&](bool started) { isAccelerated = started; });
    EXPECT_FALSE(isAccelerated) << "the new level may have finished it on the server";
    isCutOff = false;
    Until("the level", [] { return Player().Level == 2; });
    EXPECT_EQ(Amount("xp"), 1);
    EXPECT_EQ(TextOf("ExpLevel"), "2");
    EXPECT_TRUE(SlotUtils::IsComplete(*bread, GameClock::Now())) << "a new level finishes what is being made";
    Wait(6);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogNewLevel"));
    EXPECT_EQ(Player().Level, 2);
    EXPECT_EQ(TextOf("Coins"), std::to_string(Amount("coins")));
}

TEST_F(PlayedTest, TheStarBeatsUntilTheNewLevelHasItsWindow) {
    const FarmContent content{
        {.Level = 5, .Consums = {{"xp", 375}}, .Builds = {{.X = 46, .Y = -18, .Type = "mill", .Produce = "sugar", .Slots = 5}}}};
    OpenServer(0, content.Path);
    EnterFarm();
    auto* mill = BuildingUtils::GetBuildingByType("mill")->As<ProduceBehaviour>();
    for (const auto& slot : mill->Building.Slots) EXPECT_TRUE(mill->CollectSlot(slot));
    Until("the XP", [] { return Landed("xp") == 385; });
    Wait(1);
    const Object& star = GameUI::Here()->Host().Need("ExpIcon");
    float largest = 0;
    for (int i = 0; i < 30; ++i) Frames(1), largest = std::max(largest, star.Scale().x);
    EXPECT_GT(largest, 1.2f);
    Until("the window", [] { return DialogSystem::IsOpen("DialogNewLevel"); });
}

TEST_F(HudTest, ShowsTheCoinsThatLandBecauseOfANewLevel) {
    DialogSystem::Open("DialogNewLevel");
    Wait(1);
    ProjectUtils::AddAnimatedConsum({"coins", 7}, 60);
    ProjectUtils::AnimatedConsumAllToConsum();
    DialogSystem::Close("DialogNewLevel");
    Wait(1);
    EXPECT_EQ(TextOf("Coins"), "107");
    ProjectUtils::RemoveConsum("coins", 7);  // the server doesn't know them
}

TEST_F(HudTest, AsManyCoinsLeaveTheCounterAsAreSpent) {
    ProjectUtils::RemoveConsum("coins", 3);
    EXPECT_EQ(GameUI::Here()->TopPanel->AllInChildren<DroppedItem>().size(), 3u);
    ProjectUtils::AddConsum("coins", 3);  // the server doesn't know about them
}

TEST_F(HudTest, AMouseMovesNothingWhileTwoFingersZoom) {
    Input::PretendTouch(true);
    const Vec2 middle{720, 405}, apart{100, 0};
    Input::SendFinger(0, middle - apart, true);
    Input::SendFinger(1, middle + apart, true);
    Frames(5);
    const Vec2 before = CameraPosition();
    for (const float x : {300.f, 320.f, 340.f}) Input::SendMouse({x, 300}), Frames(1);
    EXPECT_LT((CameraPosition() - before).Length(), 0.01f);
    Input::SendFinger(0, middle - apart, false);
    Input::SendFinger(1, middle + apart, false);
    Frames(2);
}

TEST_F(HudTest, FlyingGoodsStayBelowAWindowThatOpens) {
    CollectAll();
    Until("the sugar in the air", [] { return Flying("sugar") == 5; });
    const auto above = [] { return GameUI::Here()->TopPanel->AllInChildren<DroppedItem>().size(); };
    EXPECT_GT(above(), 0u);
    Tap("ButtonShop");
    Wait(0.2f);
    EXPECT_EQ(Flying("sugar"), 5);
    EXPECT_EQ(above(), 0u);
}

TEST_F(HudTest, FlyingGoodsAreKeptWhenTheGameIsClosed) {
    CollectAll();
    Until("the sugar in the air", [] { return Flying("sugar") == 5; });
    Reopen();
    Until("farm");
    EXPECT_EQ(Amount("sugar"), 5);
    EXPECT_EQ(Amount("xp"), 13);
    EXPECT_EQ(Flying("sugar"), 0);
    Until("the level that was reached", [&] { return CanTouch("ButtonTake"); });
}

TEST_F(HudTest, AnArrowLeadsBackToAChestThatCanBeOpened) {
    Wait(1);
    EXPECT_FALSE(CanTouch("indicator_bronze_chest")) << "the chest is in sight";
    for (int i = 0; i < 3; ++i) Drag(Vec2{1300, 400}, Vec2{300, 400}, 0.5f);
    Tap("ButtonSideMenu");
    Wait(1);
    EXPECT_TRUE(CanTouch("indicator_bronze_chest")) << "the open menu doesn't cover it";
    Object& arrow = GameUI::Here()->Indicators->Need("indicator_bronze_chest");
    PanelSystem::Open("PanelActions");
    PanelSystem::Get("PanelActions")->Host().SetWorldPosition(arrow.WorldPosition());
    Until("no arrow behind the panel", [&] { return arrow.Get<CanvasGroup>()->Alpha == 0; });
    PanelSystem::Close("PanelActions");
    Until("the arrow again", [&] { return CanTouch("indicator_bronze_chest"); });
    Tap("indicator_bronze_chest");
    Until("the chest in sight", [&] { return CanTouch("bronze_chest"); });
    Until("no arrow", [&] { return !CanTouch("indicator_bronze_chest"); });
}

TEST_F(PlayedTest, AnArrowPointsBesideATreeWhenTheWindowOverItHasClosed) {
    const FarmContent content{{.Builds = {{50, -16, "field", "sugarcane", 0}, {51, -17, "small_tree_2"}}}};
    OpenServer(0, content.Path);
    EnterFarm();
    Tap("ButtonShop");
    Building& field = *BuildingUtils::GetBuildingByType("field");
    const ArrowAlert& arrow = ArrowAlert::Make(&field.GetAlertArea(), field.View);
    Wait(1);
    Tap("ButtonClose");
    Wait(1);
    const auto below = Collider::NearestAt(arrow.Tip());
    EXPECT_TRUE(!below.empty() && below.front()->GetInParents<BuildingView>() == &field.View);
}

TEST_F(HudTest, NothingOpensByItselfOverAPanelInUse) {
    DialogSystem::ToQueue("DialogAchieves");
    for (int i = 0; i < 4; ++i) {
        Tap("bakery");
        Wait(3);
        EXPECT_FALSE(DialogSystem::IsOpen("DialogAchieves"));
    }
    Until("the queued window", [] { return DialogSystem::IsOpen("DialogAchieves"); }, 10);
}

TEST_F(HudTest, TheViewReturnsWhenTheBuildingsPanelsClose) {
    const auto view = [] { return Game::Here()->CamController->View().Center.xy(); };
    Drag({700, 300}, {700, 600});
    Wait(2);
    const Vec2 before = view();
    Tap("bakery");
    Wait(1.5f);
    EXPECT_GT((view() - before).Length(), 1) << "the view moves to make room for the panels";
    Tap("cell 50,-13");
    Wait(1.5f);
    EXPECT_LT((view() - before).Length(), 0.1f);
}

TEST_F(HudTest, TheBackKeyDoesNotAskAboutLeavingRightAfterAWindow) {
    Tap("ButtonShop");
    Tap("DialogShop/ButtonClose");
    Wait(0.5f);
    Key("Escape");
    Wait(1);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogConfirm")) << "the key was meant for the shop";
    Key("Escape");
    Until("the question", [] { return DialogSystem::IsOpen("DialogConfirm"); });
}

TEST_F(PlayedTest, TheShopButtonCountsWhatCanBeBought) {
    const FarmContent content{{.Level = 8, .Consums = {{"coins", 100}}}};
    OpenServer(0, content.Path);
    EnterFarm();
    const std::string told = TextOf("ButtonShop");
    Tap("ButtonShop");
    int counted = 0;
    for (const std::string tab : {"TabBuildings", "TabPlants"}) {
        const std::string text = TextOf("DialogShop/" + tab);  // "Buildings 6"
        counted += std::stoi(text.substr(text.rfind(' ') + 1));
    }
    EXPECT_EQ(told, std::to_string(counted));
    Tap("TabPlants");
    Tap("DialogShop/ButtonClose");
    Wait(1);
    EXPECT_EQ(TextOf("ButtonShop"), told) << "looking at the tabs doesn't change the number";
}

TEST_F(HudTest, ARemarkDisappearsSoonerWhenThePlayerDoesSomethingElse) {
    const auto say = [] { GameUI::Here()->Host().Need<Remark>("Remark").Say("irma", "tutor.irma.1"); };
    say();
    Wait(7);
    EXPECT_TRUE(Sees("Words")) << "the player needs that long to read it";
    Wait(2);
    EXPECT_FALSE(Sees("Words"));
    say();
    Tap("field");
    Until("its panel", [] { return PanelSystem::OpenedCount() > 0; });
    Wait(3);
    EXPECT_TRUE(Sees("Words"));
    Wait(2.5f);
    EXPECT_FALSE(Sees("Words")) << "it covers the field that the player uses";
    say();
    Tap("bakery");
    Until("its slots", [] { return PanelSystem::OpenedCount() > 1; });
    Wait(1);
    EXPECT_FALSE(Sees("Words")) << "the panel of the slots needs its place";
}
