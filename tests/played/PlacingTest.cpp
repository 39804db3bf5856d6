#include "FarmContent.h"
#include "PlayedTest.h"
#include "SlowLine.h"
#include "base/Json.h"
#include "engine/Input.h"
#include "game/core/EventManager.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/core/TutorialBase.h"
#include "game/core/events/MapEvents.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingMover.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/CursorBuild.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "game/map/ViewAddons.h"
#include "game/ui/DialogSystem.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

namespace {

// A yard with a mill and a hedge. It has 17 x 15 cells from 44, -22.
struct PlacingTest : PlayedTest {
    void Open() {
        OpenServer(0, content.Path);
        line.emplace(Port());
        EnterFarm();
    }
    static Game& TheGame() { return *Game::Here(); }
    static std::int64_t Count(std::string_view kind) { return BuildingUtils::GetBuildingCountOnMap(kind); }
    // Buys a building in the shop, until it can be placed.
    void Choose(const std::string& tab, const std::string& kind) {
        Tap("ButtonShop");
        Tap(tab);
        for (const char* arrow : {"DialogShop/ButtonBack", "DialogShop/ButtonOn"})
            for (Wait(0.5f); !CanTouch(kind + "/BuyButton") && CanTouch(arrow); Wait(0.5f)) Tap(arrow);
        Tap(kind + "/BuyButton");
        Until("the building on the cursor", [] { return bool(TheGame().MovedBuilding); });
        Wait(1);  // until the camera has arrived
    }
    void PutOn(int x, int y) { Tap("cell " + std::to_string(x) + "," + std::to_string(y)); }
    static std::string Place(const Net::AuthResponse::Build& build) {
        return std::to_string(build.X) + "," + std::to_string(build.Y);
    }
    // Checks that no building is being moved, and that the map shows what the player's record says.
    static void ExpectMapFollowsRecord() {
        EXPECT_FALSE(TheGame().MovedBuilding);
        EXPECT_EQ(TheGame().GameMode, GameMode::Normal);
        EXPECT_EQ(TheGame().Buildings.Count(), Player().Builds.size());
        for (const auto& build : Player().Builds) {
            const Cell cell = CoordUtils::DataToGrid(build->X, build->Y);
            const BuildingView* view = TheGame().Map->ViewAt(cell);
            ASSERT_TRUE(view) << build->Type << " " << Place(*build);
            EXPECT_EQ(view->BuildData(), build);
            EXPECT_EQ(view->Host().WorldPosition().xy(), TheGame().Map->GetCellCoordinates(cell)->Map) << build->Type;
        }
    }

    FarmContent content{{.Level = 12,
                         .Consums = {{"coins", 5000}, {"ruby", 20}, {"white_fence", 2}, {"snowman", 1}},
                         .Builds = {{46, -18, "mill"}, {50, -12, "hedge"}}}};
    std::optional<SlowLine> line;
};

}  // namespace

TEST_F(PlacingTest, BoughtBuildingsAreThereAfterARestart) {
    Open();
    Choose("TabBuildings", "bakery");
    PutOn(52, -16);
    Tap("ButtonOK");
    Until("the site", [] { return Count("buildsite_3") == 1; });
    EXPECT_EQ(Amount("coins"), 4850);
    Choose("TabPlants", "apple_tree");
    PutOn(56, -13);
    Tap("ButtonOK");
    Until("the tree", [] { return Count("apple_tree") == 1; });
    Wait(0.5f);
    EXPECT_TRUE(TheGame().MovedBuilding) << "the next tree is offered at once";
    Key("Escape");
    EXPECT_EQ(Amount("coins"), 4730);
    ExpectMapFollowsRecord();
    UntilAnswered();
    const std::string before = ToJson(Player().Builds) + ToJson(Player().Slots);
    Reopen();
    Until("farm");
    EXPECT_EQ(ToJson(Player().Builds) + ToJson(Player().Slots), before);
    ExpectMapFollowsRecord();
}

TEST_F(PlacingTest, AnImpatientPlayerBuysOnce) {
    Open();
    const float zoom = TheGame().CamController->Zoom();
    Choose("TabBuildings", "dairy");
    line->Seconds = 0.8;
    const Vec2 ok = PointOf("ButtonOK");
    Tap(ok);
    Tap(ok);
    EXPECT_EQ(Amount("coins"), 5000);
    EXPECT_FALSE(ProjectUtils::IsEnough("coins", 4500)) << "the price is reserved";
    EXPECT_EQ(ProjectUtils::NeededConsumsArray({{"coins", 4500}}), (Global::Amounts{{"coins", 400}}))
        << "the message leaves out the reserved coins";
    // Meanwhile the player opens the shop and reaches another level.
    DialogSystem::Open("DialogShop");
    Wait(0.5f);
    Player().Level = 20;
    Until("the site", [] { return Count("buildsite_3") == 1; });
    DialogSystem::CloseAll(true);
    EXPECT_EQ(TheGame().CamController->Zoom(), zoom);
    Player().Level = 12;
    EXPECT_EQ(Amount("coins"), 4100);
    EXPECT_EQ(Player().Slots.back()->Duration, 900) << "the time of the level at which it was bought";
    line->Seconds = 0;
    UntilAnswered();
    ExpectMapFollowsRecord();
    Reopen();
    Until("farm");
    EXPECT_EQ(Amount("coins"), 4100);
    EXPECT_EQ(Count("buildsite_3"), 1);
}

TEST_F(PlacingTest, ADoubleTapBuysOnlyOneOfSeveralTrees) {
    Open();
    Choose("TabPlants", "apple_tree");
    const Vec2 ok = PointOf("ButtonOK");
    Tap(ok);
    Until("the next tree", [] { return Count("apple_tree") == 1 && TheGame().MovedBuilding; });
    Tap(ok);
    Wait(0.5f);
    EXPECT_EQ(Count("apple_tree"), 1);
    for (int i = 0; i < 3; ++i) Tap(ok), Wait(0.2f);
    Until("two more trees, bought by the later taps", [] { return Count("apple_tree") == 3; });
    Key("Escape");
    ExpectMapFollowsRecord();
}

TEST_F(PlacingTest, ADoubleTapInTheShopLeavesTheTreeWhereThereIsRoom) {
    Open();
    Tap("ButtonShop");
    Tap("TabPlants");
    const Vec2 buy = PointOf("apple_tree/BuyButton");
    Tap(buy);
    Until("the tree on the cursor", [] { return bool(TheGame().MovedBuilding); });
    const Vec2 suggested = TheGame().CursorBuild->Host().WorldPosition().xy();
    Tap(buy);
    Wait(0.5f);
    EXPECT_EQ(TheGame().CursorBuild->Host().WorldPosition().xy(), suggested);
    Tap(buy);
    EXPECT_NE(TheGame().CursorBuild->Host().WorldPosition().xy(), suggested) << "a later tap moves it";
}

TEST_F(PlacingTest, ADoubleTapDoesNotStopTheViewOnItsWay) {
    Open();
    Drag(Vec2{1200, 500}, Vec2{200, 500});
    Tap("ButtonShop");
    Tap("TabBuildings");
    for (Wait(0.5f); !CanTouch("mill/ButtonSearch") && CanTouch("DialogShop/ButtonBack"); Wait(0.5f))
        Tap("DialogShop/ButtonBack");
    const Vec2 search = PointOf("mill/ButtonSearch");
    for (int taps = 0; taps < 2; ++taps) {
        Tap(search);
        EXPECT_TRUE(TheGame().CamController->IsFlying()) << taps;
    }
}

TEST_F(PlacingTest, ADoubleTapOpensAWorkshopAlsoWhenTheViewMovesToShowItsPanels) {
    Open();
    Find("mill");
    const Vec2 ground = PointOf("mill") + Vec2{0, 150};
    Drag(ground, ground - Vec2{560, 0});
    Wait(1);
    const Vec2 mill = PointOf("mill");
    Tap(mill), Wait(0.1f), Tap(mill);
    Wait(1);
    EXPECT_NE(PointOf("mill"), mill);
    EXPECT_TRUE(CanTouch("PanelActions/sugar"));
}

TEST_F(PlacingTest, ARefusalLeavesEverythingAsItWas) {
    Open();
    const std::string before = ToJson(Player().Builds) + ToJson(Player().Consums);
    // The game has a region that the server hasn't sold.
    Player().Regions.push_back("_1");
    const auto& area = Session::Config()->RegionDatas[1].Areas[0];
    TheGame().Map->RebuildAvailability();
    const Cell beyond = CoordUtils::DataToGrid(area.X + 1, area.Y + 1);
    struct Guide final : TutorialBase {
        Cell place;
        bool CheckBuyBuilding(const Net::Static::BuildData&, Cell& at) override { return at = place, true; }
    };
    Guide& guide = TheGame().Host().Add<Guide>();
    guide.place = beyond;
    const auto put = [&] {
        const Ref<TutorialBase> before = std::exchange(Global::Instance()->Tutorial, guide);
        TheGame().Mover->TryBuyBuilding(*Session::Config()->FindBuild("bench"));
        Global::Instance()->Tutorial = before;
    };
    put();
    Tap("ButtonOK");
    UntilAnswered();
    EXPECT_EQ(ToJson(Player().Builds) + ToJson(Player().Consums), before);
    EXPECT_TRUE(TheGame().Map->CanBuildHere(beyond)) << "the cell is free again";

    DialogSystem::CloseAll(true);
    Global::Instance()->IsNeedReset = false;  // otherwise the game would restart now
    TheGame().Mover->Grab(*BuildingUtils::GetBuildingByType("hedge"));
    TheGame().CursorBuild->MoveTo(*TheGame().Map->GetCellCoordinates(beyond));
    TheGame().Mover->Up();
    EXPECT_TRUE(TheGame().DropBuildingNetworkWait);
    UntilAnswered();
    EXPECT_EQ(ToJson(Player().Builds) + ToJson(Player().Consums), before) << "the hedge is back at its old place";
    Player().Regions.pop_back();
    TheGame().Map->RebuildAvailability();
    ExpectMapFollowsRecord();
}

TEST_F(PlacingTest, BuildingsMoveByHoldingAndByTheBar) {
    Input::PretendTouch(true);
    Open();
    Input::PretendTouch(false);  // the screen can be touched, but the player uses the mouse
    const auto mill = Player().Builds[0], hedge = Player().Builds[1];
    const Vec2 at = PointOf("mill"), twoCells = PointOf("cell 55,-14") - PointOf("cell 53,-14");
    Press(at);
    Wait(0.8f);
    EXPECT_TRUE(BuildingUtils::GetBuildingByType("mill")->Behavior->IsDragged()) << "the mill was held long enough to be moved";
    MoveTo(at + twoCells);
    line->Seconds = 1;
    Release();
    Tap("ButtonShop");
    Until("the shop, before the answer", [] { return DialogSystem::IsOpen("DialogShop"); }, 0.5f);
    EXPECT_TRUE(TheGame().DropBuildingNetworkWait);
    line->Seconds = 0;
    Close();
    Until("the mill's new place", [&] { return mill->X == 48; });
    UntilAnswered();
    Wait(0.5f);
    ExpectMapFollowsRecord();

    Tap("ButtonMoveBuildings");
    Tap("hedge");
    PutOn(51, -11);
    Tap("ButtonOK");
    Until("the hedge's new place", [&] { return Place(*hedge) == "51,-11"; });
    Wait(0.5f);
    Tap("hedge");
    Tap("mill");
    ASSERT_TRUE(TheGame().MovedBuilding);
    EXPECT_EQ(TheGame().MovedBuilding->Type(), "mill") << "the hedge is back in its place, and now the mill is moved";
    PutOn(56, -19);
    Tap("ButtonCancel");
    EXPECT_EQ(Place(*mill), "48,-18");

    line->Seconds = 2;
    Tap("hedge");
    PutOn(53, -11);
    Tap("ButtonOK");
    Tap("ButtonStopMoveBuildings");
    Tap("ButtonMoveBuildings");
    Tap("mill");
    EXPECT_TRUE(TheGame().DropBuildingNetworkWait);
    EXPECT_FALSE(TheGame().MovedBuilding) << "the server answers one move at a time";
    Tap("ButtonStopMoveBuildings");
    Until("the hedge's last place", [&] { return Place(*hedge) == "53,-11"; });
    Wait(0.5f);
    EXPECT_TRUE(CanTouch("ButtonMoveBuildings"));
    ExpectMapFollowsRecord();
}

TEST_F(PlacingTest, ReleasingTheFingerOverAButtonEndsAHold) {
    Open();
    Find("mill");
    const Vec2 button = PointOf("ButtonFriends");
    Drag({720, 300}, Vec2{720, 300} + button - Vec2{30, 60} - PointOf("mill"));
    Wait(1);
    Press(button - Vec2{30, 60});
    MoveTo(button - Vec2{10, 20}, 0.1f);
    Release();
    Wait(1);
    ExpectMapFollowsRecord();
}

TEST_F(PlacingTest, TheViewFollowsAHeldBuildingOnlyOnceTheFingerMoves) {
    Open();
    const auto mill = Player().Builds[0];
    Find("mill");
    Drag({720, 300}, {720, 300 + 780 - PointOf("mill").y});
    Wait(1);
    const Vec2 before = CameraPosition(), nearTheEdge = PointOf("mill");
    ASSERT_GT(nearTheEdge.y, 750);
    Press(nearTheEdge);
    Wait(2);
    EXPECT_EQ(TheGame().GameMode, GameMode::FastBuildingMove);
    EXPECT_EQ(CameraPosition(), before);
    MoveTo(nearTheEdge + Vec2{30, 0});
    Wait(1);
    EXPECT_NE(CameraPosition(), before);
    MoveTo({720, 405});
    Release();
    Until("the mill's new place", [&] { return Place(*mill) != "46,-18"; });
    UntilAnswered();
    Wait(0.5f);
    ExpectMapFollowsRecord();
}

TEST_F(PlacingTest, BoughtBuildingsWaitWhileAnotherOneIsMovedAndComeInTurn) {
    Open();
    Tap("ButtonMoveBuildings");
    Tap("hedge");
    PutOn(53, -11);
    TheGame().Mover->AddBuildingToBuildList({{"white_fence", 1}, {"snowman", 1}, {"white_fence", 1}});
    Wait(1);
    EXPECT_EQ(TheGame().MovedBuilding->Type(), "hedge");
    Tap("ButtonOK");
    Wait(1);
    ASSERT_TRUE(TheGame().MovedBuilding);
    EXPECT_EQ(TheGame().MovedBuilding->Type(), "white_fence");
    Tap("ButtonCancel");
    Wait(1);
    ASSERT_TRUE(TheGame().MovedBuilding);
    EXPECT_EQ(TheGame().MovedBuilding->Type(), "snowman");
    Tap("ButtonOK");
    Until("the snowman", [] { return Count("snowman") == 1; });
    Wait(1);
    ASSERT_TRUE(TheGame().MovedBuilding);
    EXPECT_EQ(TheGame().MovedBuilding->Type(), "white_fence");
    Tap("ButtonCancel");
    Wait(1);
    ExpectMapFollowsRecord();
}

TEST_F(PlacingTest, IdsOfBuildingsStayEqualOnBothSidesOverThirtyPurchasesAndMoves) {
    Open();
    struct Step {
        const char* kind;
        int x, y;
        const char* standsAs;
    };
    const Step steps[] = {{"field", 44, -22, "field"},
                          {"white_fence", 45, -22, "white_fence"},
                          {"apple_tree", 48, -22, "apple_tree"},
                          {"hive", 49, -22, "buildsite_1"},
                          {"honey_bush", 50, -22, "honey_bush"}};
    auto& mover = *TheGame().Mover;
    const auto put = [&](int x, int y) {
        TheGame().CursorBuild->MoveTo(*TheGame().Map->GetCellCoordinates(CoordUtils::DataToGrid(x, y)));
    };
    for (int round = 0; round < 6; ++round)
        for (const Step& step : steps) {
            if (round % 3 < 1) {
                ASSERT_TRUE(mover.TryBuyBuilding(*Session::Config()->FindBuild(step.kind))) << step.kind;
                put(step.x, step.y + round);
                mover.ApplyMoveBuilding();
            } else {
                mover.Grab(*BuildingUtils::GetBuildingsByType(step.standsAs).back());
                put(step.x + 6, step.y + round);
                mover.Up();
            }
            if (round != 1)
                UntilAnswered();
            else
                Wait(0.05f);
        }
    UntilAnswered();
    const std::string before = ToJson(Player().Builds) + ToJson(Player().Slots) + std::to_string(Player().Service.IndexId);
    EXPECT_EQ(Player().Builds.size(), 2 + 10u);
    EXPECT_EQ(Amount("white_fence"), 0) << "the two that were in storage have been placed";
    Reopen();
    Until("farm");
    EXPECT_EQ(ToJson(Player().Builds) + ToJson(Player().Slots) + std::to_string(Player().Service.IndexId), before);
}

TEST_F(PlacingTest, ALateAnswerDoesNotEndThePlacingOfTheNextBuilding) {
    OpenServer(0, content.Path);
    EnterFarm();
    for (const auto& [tab, kind] : {std::pair("TabBuildings", "bakery"), std::pair("TabPlants", "cherry_tree")}) {
        Choose(tab, kind);
        const Cell first = TheGame().CursorBuild->CurrentCell();
        isCutOff = true;
        Tap("ButtonOK");
        DialogSystem::Open("DialogShop");
        Tap("TabPlants");
        Tap("apple_tree/BuyButton");
        const Cell next = TheGame().CursorBuild->CurrentCell();
        TheGame().CursorBuild->MoveTo(*TheGame().Map->GetCellCoordinates(first));
        EXPECT_FALSE(TheGame().CursorBuild->CanBuildHere()) << "the " << kind << " is to stand there";
        TheGame().CursorBuild->MoveTo(*TheGame().Map->GetCellCoordinates(next));
        const std::size_t before = Player().Builds.size();
        isCutOff = false;
        Until("the first", [&] { return Player().Builds.size() > before; });
        Wait(0.5f);
        ASSERT_TRUE(TheGame().MovedBuilding);
        EXPECT_EQ(TheGame().MovedBuilding->Type(), "apple_tree");
        EXPECT_TRUE(CanTouch("ButtonOK")) << "after the answer for the " << kind;
        Key("Escape");
        ExpectMapFollowsRecord();
    }
}

TEST_F(PlacingTest, AFenceThatIsTakenAwayLeavesNoLooseEnds) {
    content.SetFarm({.Builds = {{50, -12, "hedge"}, {51, -12, "hedge"}, {52, -12, "hedge"}, {48, -10, "bench"}}});
    Open();
    const auto joints = [] {
        int count = 0;
        for (const Building* hedge : BuildingUtils::GetBuildingsByType("hedge"))
            for (const char* side : {"left", "right"}) count += hedge->View.Content().Need(side).ActiveSelf();
        return count;
    };
    EXPECT_EQ(joints(), 2);
    Tap("ButtonMoveBuildings");
    Tap("bench");
    PutOn(51, -12);  // a tap, not a drag: the bench stays and the hedge is taken
    Until("the hedge on the cursor", [] { return TheGame().MovedBuilding && TheGame().MovedBuilding->Type() == "hedge"; });
    EXPECT_EQ(joints(), 0);
    Tap("ButtonStopMoveBuildings");
    EXPECT_EQ(joints(), 2);
}

TEST_F(PlacingTest, ABuildingIsMovedWithoutItsBubbles) {
    content.SetFarm({.Builds = {{.X = 46, .Y = -18, .Type = "mill", .Produce = "sugar", .Slots = 1}}});
    Open();
    const Object& bubbles = *AlertsView::Of(BuildingUtils::GetBuildingByType("mill")->View).AlertsContent;
    EXPECT_TRUE(bubbles.Active());
    Tap("ButtonMoveBuildings");
    Tap("mill");
    EXPECT_FALSE(bubbles.Active());
    Tap("ButtonStopMoveBuildings");
    EXPECT_TRUE(bubbles.Active());
}
