#include "FarmContent.h"
#include "PlayedTest.h"
#include "engine/Moments.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/core/Session.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/MovedElement.h"
#include "game/net/Operation.h"
#include "game/production/SlotUtils.h"
#include "game/ui/WindowSystem.h"
#include "records/Slots.h"

namespace {

// Six fields in a row, four of them ripe, and two trees.
struct FieldTest : PlayedTest {
    void Open() {
        OpenServer(0, content.Path);
        EnterFarm();
    }
    static std::vector<SlotUtils::SlotPtr> Slots() {
        std::vector<SlotUtils::SlotPtr> slots;
        for (Building* field : BuildingUtils::GetBuildingsByType("field")) slots.push_back(field->FirstSlot());
        return slots;
    }
    static std::string Crops() {
        std::string crops;
        for (const auto& slot : Slots()) crops += (slot->Pid.empty() ? "-" : slot->Pid) + " ";
        return crops;
    }
    // Drags a tool or seed from the panel over all fields, from the first to the last.
    void Sweep(const char* entry, float seconds) {
        Press(PointOf(entry));
        MoveTo(PointOf("cell 52,-16"), 0.2f);
        MoveTo(PointOf("cell 57,-16"), seconds);
        Release();
    }

    FarmContent content{
        {.Level = 12,
         .Consums = {{"wheat", 20}, {"corn", 2}, {"coins", 100}, {"ruby", 50}, {"fertilizer_crop", 2}, {"saw", 1}},
         .Custom = {{"siloCapacity", 500}, {"barnFilled", 2}, {"siloFilled", 22}, {"goldenTreeTimer", 0}},
         .Builds = {{52, -16, "field", "wheat", 0},
                    {53, -16, "field", "wheat", 0},
                    {54, -16, "field", "corn", 90},
                    {55, -16, "field", "wheat", 0},
                    {56, -16, "field", "wheat", 0},
                    {57, -16, "field"},
                    {48, -20, "apple_tree", "apple", 0},
                    {56, -22, "golden_tree"}}}};
};

}  // namespace

TEST_F(FieldTest, OneDragUsesAToolOnAllFields) {
    Open();
    Tap("cell 52,-16");
    Sweep("sickle", 0.1f);  // faster than one field a frame
    UntilAnswered();
    EXPECT_EQ(Crops(), "- - corn - - - ");
    EXPECT_EQ(Amount("wheat"), 32);

    Wait(0.5f);
    Tap("cell 52,-16");
    Sweep("wheat", 0.4f);
    EXPECT_EQ(Crops(), "wheat wheat corn wheat wheat wheat ");
    UntilAnswered();
    EXPECT_EQ(Amount("wheat"), 27);

    Tap("cell 52,-16");
    Sweep("fertilizer_crop", 0.4f);
    UntilAnswered();
    const auto slots = Slots();
    EXPECT_EQ(std::count_if(slots.begin(), slots.end(), [](const auto& slot) { return slot->Fertilized; }), 2)
        << "the player had two portions of fertilizer";
    EXPECT_EQ(Amount("fertilizer_crop"), 0);
    EXPECT_EQ(Game::Here()->GameMode, GameMode::Normal);

    Wait(61);
    Tap("cell 52,-16");
    Sweep("sickle", 0.4f);
    UntilAnswered();
    EXPECT_EQ(Crops(), "- - corn - - - ");
    EXPECT_EQ(Amount("wheat"), 27 + 5 * 3 + 2) << "two were fertilized";
}

TEST_F(FieldTest, ADragEndsWhenItsPanelCloses) {
    Open();
    Tap("cell 57,-16");
    const auto take = [this] {
        const Vec2 seeds = PointOf("wheat");
        Press(seeds), MoveTo(seeds - Vec2{0, 150}, 0.2f);
    };
    take();
    EXPECT_EQ(Game::Here()->GameMode, GameMode::UseTool);
    Key("Escape");
    Wait(1);
    EXPECT_EQ(Game::Here()->GameMode, GameMode::Normal);
    EXPECT_FALSE(DraggedElement::Instance()->Host().Active());
    Release();
    Tap("cell 57,-16");
    take();
    Moments::Clear();
    Operations::Restart();
    Until("farm");
    Release();
    EXPECT_EQ(Game::Here()->GameMode, GameMode::Normal);
}

TEST_F(FieldTest, AHarvestThatTheServerRefusesIsUndone) {
    content.SetFarm({.Level = 12,
                     .Consums = {{"wheat", 1100}},
                     .Custom = {{"siloCapacity", 500}, {"siloFilled", 1100}, {"goldenTreeTimer", 0}},
                     .Builds = {{52, -16, "field", "wheat", 0}}});
    Open();
    ProjectUtils::RemoveConsum("wheat", 1000);  // the game doesn't know yet that the silo is full
    Tap("cell 52,-16");
    isCutOff = true;
    Sweep("sickle", 0.1f);
    EXPECT_EQ(Crops(), "- ");
    isCutOff = false;
    Until("the refusal", [] { return Crops() == "wheat "; });
    EXPECT_FALSE(Session::NeedsReset());
    ProjectUtils::AddConsum("wheat", 1000);
}

TEST_F(FieldTest, ATapSowsAndGoesOnToTheNextEmptyField) {
    Open();
    const auto tapTwice = [this](const char* entry) {
        const Vec2 at = PointOf(entry);
        Tap(at), Wait(0.1f), Tap(at);
        UntilAnswered();
    };
    Tap("cell 52,-16");
    tapTwice("sickle");
    EXPECT_EQ(Crops(), "- wheat corn wheat wheat - ") << "the second tap sows nothing";
    Tap("wheat");
    Until("the panel to close, because the next field isn't empty", [&] { return !CanTouch("wheat"); });
    Tap("cell 55,-16");
    Sweep("sickle", 0.2f);
    UntilAnswered();
    Tap("cell 55,-16");
    tapTwice("wheat");
    EXPECT_EQ(Crops(), "wheat - corn wheat wheat - ") << "each tap sows a field";
    Tap("wheat");
    EXPECT_EQ(Crops(), "wheat - corn wheat wheat wheat ");
    Until("the panel to close, because no empty field is left", [&] { return !CanTouch("wheat"); });
}

TEST_F(FieldTest, ALateAnswerClosesNothingThatWasOpenedMeanwhile) {
    content.SetFarm({.Level = 12,
                     .Consums = {{"wheat", 20}, {"feed_chicken", 2}},
                     .Custom = {{"siloCapacity", 500}, {"siloFilled", 20}, {"barnFilled", 2}, {"goldenTreeTimer", 0}},
                     .Builds = {{52, -16, "field", "wheat", 0},
                                {53, -16, "field", "wheat", 0},
                                {54, -16, "field", "corn", 90},
                                {55, -16, "field", "wheat", 0},
                                {57, -16, "field"},
                                {52, -19, "autoGrass"},
                                {.X = 46, .Y = -18, .Type = "hen_house", .Slots = 2}}});
    Open();
    const auto answerLate = [this](const char* asked, const char* then) {
        isCutOff = true;
        Tap(asked);
        Tap(then);
        Wait(0.3f);
        isCutOff = false;
        UntilAnswered();
        Wait(0.5f);
    };
    Tap("cell 52,-16");
    answerLate("sickle", "ButtonShop");
    EXPECT_TRUE(IsWindowOpen("DialogShop"));
    Close();
    Tap("cell 53,-16");
    answerLate("sickle", "ButtonFriends");
    EXPECT_TRUE(Global::Instance()->FriendsListIsOpen);
    Tap("ButtonFriends");
    Tap("hen_house");
    answerLate("feed_chicken", "cell 54,-16");
    EXPECT_EQ(TextOf("PanelSlotProcess/Text"), "Corn") << "not the panel of the eggs";
    Tap("hen_house");
    answerLate("feed_chicken", "cell 50,-13");
    EXPECT_FALSE(CanTouch("PanelSlotProcess/ButtonSkip")) << "the player has left the hens by a tap on the ground";
    answerLate("autoGrass", "cell 57,-16");
    EXPECT_TRUE(CanTouch("wheat")) << "the field's panel stays open when the grass disappears";

    Tap("cell 55,-16");
    isCutOff = true;
    Tap("sickle");
    for (int i = 0; i < 2; ++i) Drag({900, 600}, {300, 300}, 0.3f), Wait(0.5f);
    const Vec2 there = CameraPosition();
    isCutOff = false;
    UntilAnswered();
    Wait(1);
    EXPECT_EQ(CameraPosition(), there) << "the view doesn't return to the field";
}

TEST_F(FieldTest, ACropWithoutSeedsIsSownForCoins) {
    Open();
    Tap("cell 52,-16");
    Tap("sickle");
    Until("its seeds", [&] { return CanTouch("carrot"); });
    Tap("carrot");
    UntilAnswered();
    EXPECT_TRUE(Crops().starts_with("carrot ")) << Crops();
    EXPECT_EQ(Amount("coins"), 100 - 5 * 7);
    EXPECT_FALSE(IsWindowOpen("DialogBuyItem")) << "no offer to buy it for rubies";
}

TEST_F(FieldTest, TheOfferToBuySeedsClosesWhenTheHarvestArrives) {
    content.SetFarm({.Level = 12,
                     .Consums = {{"ruby", 50}},
                     .Custom = {{"siloCapacity", 500}, {"goldenTreeTimer", 0}},
                     .Builds = {{52, -16, "field", "wheat", 0}, {57, -16, "field"}}});
    Open();
    Tap("cell 52,-16");
    isCutOff = true;
    Tap("sickle");
    Tap("cell 57,-16");
    Tap("wheat");
    Until("the offer to buy seeds", [] { return IsWindowOpen("DialogBuyItem"); });
    isCutOff = false;
    Until("the harvest", [] { return Amount("wheat") > 0; });
    Wait(1.5f);
    EXPECT_FALSE(IsWindowOpen("DialogBuyItem"));
}

TEST_F(FieldTest, AFullSiloEndsTheDrag) {
    Open();
    ProjectUtils::AddConsum("wheat", 480);
    Tap("cell 52,-16");
    Sweep("sickle", 0.4f);
    EXPECT_EQ(Crops(), "wheat wheat corn wheat wheat - ");
    Until("the reason", [] { return IsWindowOpen("DialogStorageIsFull"); });
    ProjectUtils::RemoveConsum("wheat", 480);
}

TEST_F(FieldTest, ADragThatRunsOutOfSeedsEndsWithoutAnOffer) {
    Open();
    Tap("cell 52,-16");
    Sweep("sickle", 0.1f);
    UntilAnswered();
    Wait(0.5f);
    Tap("cell 52,-16");
    Sweep("corn", 0.4f);
    EXPECT_EQ(Crops(), "corn corn corn - - - ");
    Wait(1);
    EXPECT_FALSE(IsWindowOpen("DialogBuyItem"));
    const std::int64_t coins = Amount("coins");
    Tap("cell 55,-16");
    Sweep("corn", 0.4f);
    EXPECT_EQ(Crops(), "corn corn corn corn corn corn ") << "this time the drag began without seeds, so they cost coins";
    EXPECT_LT(Amount("coins"), coins);
}

TEST_F(FieldTest, ATreeBearsThreeTimesAndIsThenCleared) {
    content.Change("buildDatas", R"("limit": 4, "price": {"type": "coins", "amount": 120})",
                   R"("limit": 1, "price": {"type": "coins", "amount": 120})");
    Open();
    const std::string tree = "apple_tree#" + std::to_string(BuildingUtils::GetBuildingByType("apple_tree")->Id());
    for (int harvest = 1; harvest <= 3; ++harvest) {
        Tap(tree);
        Until("apples", [&] { return Amount("apple") == 7 * harvest; });
        UntilAnswered();
        if (harvest == 3) break;
        Tap(tree);
        EXPECT_FALSE(CanTouch("saw"));
        Tap("ButtonSkip");
        Tap("ButtonOK");
        Until("the next apples",
              [] { return SlotUtils::IsComplete(*BuildingUtils::GetBuildingByType("apple_tree")->FirstSlot()); });
    }
    Tap(tree);
    EXPECT_FALSE(CanTouch("ButtonSkip"));
    Tap("ButtonShop");
    Tap("TabPlants");
    EXPECT_EQ(TextOf("DialogShop/apple_tree"), "Apple tree Clear the dry one first");
    Tap("apple_tree/ButtonSearch");
    Tap("saw");
    Until("the tree to be gone", [] { return !BuildingUtils::GetBuildingByType("apple_tree"); });
    EXPECT_EQ(Amount("saw"), 0);
    EXPECT_GE(Amount("coins"), 105);
}

TEST_F(FieldTest, TheGoldenTreePaysOnceADay) {
    Open();
    Tap("golden_tree");
    Tap("golden_tree");
    Until("the coins", [] { return Amount("coins") > 100; });
    const std::int64_t coins = Amount("coins");
    UntilAnswered();
    Reopen();
    Until("farm");
    Tap("golden_tree");
    const auto* told = BuildingUtils::GetBuildingByType("golden_tree")->View.Host().GetInChildren<InfoText>();
    EXPECT_TRUE(told && told->Host().Active()) << "it shows when it pays again";
    UntilAnswered();
    EXPECT_EQ(Amount("coins"), coins);
    Tap("box");
    Until("the storage", [] { return Amount("golden_tree") == 1; });
}
