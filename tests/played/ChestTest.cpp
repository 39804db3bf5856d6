#include "FarmContent.h"
#include "PlayedTest.h"
#include "engine/Files.h"
#include "game/core/Inventory.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/MapGrid.h"
#include "game/mine/ChestBehaviour.h"
#include "game/production/SlotUtils.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "platform/Adverts.h"

namespace {

// Two bronze chests on the yard.
struct ChestTest : PlayedTest {
    void Open(Dictionary<std::int64_t> consums, std::vector<Server::NewBuild> more = {}) {
        NewPlayer farm{.Level = 4,
                       .Consums = std::move(consums),
                       .Custom = {{"barnCapacity", 75}, {"siloCapacity", 75}},
                       .Builds = {{50, -15, "bronze_chest"}, {54, -15, "bronze_chest"}}};
        farm.Builds.insert(farm.Builds.end(), more.begin(), more.end());
        content.emplace(farm);
        content->SetConst("noadsOfferEnable", "false");
        OpenServer(0, content->Path);
        EnterFarm();
    }
    static ChestBehaviour* Chest(std::size_t index) {
        const auto chests = BuildingUtils::GetBuildingsByType("bronze_chest");
        return index < chests.size() ? chests[index]->As<ChestBehaviour>() : nullptr;
    }
    static bool ShowsWaiting(std::size_t index) {
        const Object* sign = Chest(index)->View().Host().Find("wait_response");
        return sign && sign->Active();
    }
    static std::size_t Chests() { return BuildingUtils::GetBuildingsByType("bronze_chest").size(); }
    static std::int64_t Papers() { return Amount("map_piece") + Amount("stake") + Amount("deed"); }
    void Use(const char* tool, const char* chest) {
        Tap(chest);
        Tap(std::string("PanelActions/") + tool);
    }

    std::optional<FarmContent> content;
};
constexpr const char *kFirst = "cell 50,-15", *kSecond = "cell 54,-15";

}  // namespace

TEST_F(ChestTest, ALockPickOpensOneWhileAKeyOpensTheOther) {
    Open({{"coins", 10}, {"golden_key", 1}});
    Use("unlock", kFirst);
    Until("the lock-pick at work", [] { return Chest(0)->IsInProgress(); });
    Wait(1);
    EXPECT_FALSE(ShowsWaiting(0)) << "the answer came soon";

    Use("unlock", kSecond);
    Until("the warning that there is one lock-pick", [] { return DialogSystem::IsOpen("DialogChestUnlockWarning"); });
    EXPECT_FALSE(Chest(1)->IsInProgress());
    Wait(6);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogChestUnlockWarning")) << "it closes by itself";

    Tap(kSecond);
    Drag("PanelActions/golden_key", kSecond);
    Until("its contents", [] { return Papers() == 1 && Chests() == 1; });
    EXPECT_EQ(Amount("golden_key"), 0);
    EXPECT_GE(Amount("coins"), 30);

    Wait(900);
    Until("the other one", [] { return Chest(0)->IsComplete(); });
    Reopen();
    Until("farm");
    const Vec2 lid = PointOf(kFirst);
    Tap(lid);
    Tap(lid);
    Until("the contents of the other chest", [] { return Papers() == 2 && Chests() == 0; });
    EXPECT_EQ(std::max({Amount("map_piece"), Amount("stake"), Amount("deed")}), 1)
        << "each chest has the paper that the player has fewest of";
    Until("free land", [] { return Game::Here()->Map->CanBuildHere(CoordUtils::DataToGrid(50, -15)); });
}

TEST_F(ChestTest, DraggingAKeyOverTwoChestsOpensOne) {
    Open({{"coins", 10}, {"golden_key", 2}});
    Tap(kFirst);
    const Vec2 key = PointOf("PanelActions/golden_key"), first = PointOf(kFirst), second = PointOf(kSecond);
    Press(key);
    MoveTo(first);
    MoveTo(second);
    Wait(1);
    Release();
    Until("the contents of the first", [] { return Papers() == 1 && Chests() == 1; });
    EXPECT_EQ(Amount("golden_key"), 1);
}

TEST_F(ChestTest, TheSecondKeyNeedsNoAnswerAboutTheFirst) {
    Open({{"golden_key", 2}});
    isCutOff = true;
    Use("golden_key", kFirst);
    Use("golden_key", kSecond);
    isCutOff = false;
    Until("the contents of both", [] { return Papers() == 2 && Chests() == 0; });
}

TEST_F(ChestTest, WithoutAKeyThePlayerMayBuyOneOrPayToSkipTheWait) {
    Open({{"ruby", 60}});
    Use("golden_key", kFirst);
    Until("the offer", [] { return DialogSystem::IsOpen("DialogBuyItem"); });
    Tap("DialogBuyItem/ButtonClose");
    Wait(1);
    EXPECT_FALSE(Chest(0)->IsComplete());
    Use("golden_key", kFirst);
    Wait(1);
    Tap("BtnRuby");
    Until("its contents", [] { return Chests() == 1; });
    EXPECT_LT(Amount("ruby"), 60);
    EXPECT_EQ(Amount("golden_key"), 0);

    Use("unlock", kSecond);
    Until("the lock-pick at work", [] { return Chest(0)->IsInProgress(); });
    Wait(1);
    const std::int64_t rubies = Amount("ruby");
    Tap(kSecond);
    Tap("ButtonSkip");
    Tap("ButtonOK");
    Until("the other open lock", [] { return Chest(0)->IsComplete(); });
    EXPECT_LT(Amount("ruby"), rubies);
    EXPECT_FALSE(PanelSystem::IsOpen("PanelSlotProcess"));
}

TEST_F(ChestTest, ALateAnswerLeavesTheNextPanelOpen) {
    Open({{"ruby", 60}}, {{46, -18, "silver_chest"}});
    Use("unlock", kFirst);
    Until("the lock-pick at work", [] { return Chest(0)->IsInProgress(); });
    Wait(1);
    isCutOff = true;
    Tap(kFirst);
    Tap("ButtonSkip");
    Tap("ButtonOK");
    Wait(1);
    Tap("cell 46,-18");
    Wait(1);
    ASSERT_TRUE(PanelSystem::IsOpen("PanelActions"));
    EXPECT_TRUE(ShowsWaiting(0));
    isCutOff = false;
    Until("the open lock", [] { return Chest(0)->IsComplete(); });
    Wait(1);
    EXPECT_TRUE(PanelSystem::IsOpen("PanelActions"));
}

TEST_F(ChestTest, ALateKeyLeavesTheShopOpen) {
    Open({{"golden_key", 2}});
    isCutOff = true;
    Use("golden_key", kFirst);
    Wait(0.5f);
    Tap("ButtonShop");
    Wait(1);
    isCutOff = false;
    Until("its contents", [] { return Chests() == 1; });
    EXPECT_TRUE(DialogSystem::IsOpen("DialogShop"));
    Tap("ButtonClose");
    Use("golden_key", kSecond);
    Until("the open lock", [] { return Chest(0)->IsComplete(); });
    EXPECT_FALSE(PanelSystem::IsOpen("PanelActions")) << "the panel of this chest closes";
}

TEST_F(ChestTest, AnAdvertEndsTheWaitAndItsReminder) {
    Open({{"coins", 10}}, {{52, -17, "silver_chest"}});
    const auto* chest = BuildingUtils::GetBehaviourByBuildingType<ChestBehaviour>("silver_chest");
    const auto announced = [] {
        return Files::Read(Files::Data("platform/notifications.txt")).value_or("").find("chest") != std::string::npos;
    };
    Use("unlock", "cell 52,-17");
    Until("the reminder", announced);
    const std::string adverts = Files::Data("adverts.json");
    Files::Write(adverts, R"({"plays": "closed"})");
    Wait(1.1f);  // until the stand-in reads the file again
    Tap("cell 52,-17");
    Tap("ButtonAds");
    Until("the advert", Adverts::IsOnScreen);
    Until("the button after an advert that was closed early", [&] { return !Adverts::IsOnScreen() && Sees("ButtonAds"); });
    Files::Remove(adverts);
    Wait(1.1f);
    while (chest->IsInProgress()) {
        Tap("cell 52,-17");
        Tap("ButtonAds");
        const std::int64_t left = SlotUtils::GetTimeLeft(*chest->Building.FirstSlot());
        Until("less to wait", [&] { return SlotUtils::GetTimeLeft(*chest->Building.FirstSlot()) < left - 60; }, 60);
        if (chest->IsInProgress()) Wait(121);  // the pause between two adverts
    }
    Until("no reminder", [&] { return !announced(); });
}

TEST_F(ChestTest, ARefusedKeyComesBack) {
    Open({{"coins", 10}});
    ProjectUtils::AddConsum("golden_key", 1);  // the server knows of no key
    Chest(0)->Unlock(true);
    EXPECT_EQ(Amount("golden_key"), 0);
    Until("the refusal", [] { return Amount("golden_key") == 1; });
    EXPECT_FALSE(Chest(0)->IsInProgress());
    EXPECT_FALSE(Chest(0)->IsComplete());
    ProjectUtils::RemoveConsum("golden_key", 1);
    Player().Consums.erase("golden_key");
}

TEST_F(ChestTest, ACrateOfTheSubmarineIsEmptiedInSeveralTaps) {
    Open({{"coins", 10}}, {{.X = 52, .Y = -17, .Type = "box_chest", .Holds = {{"coins", 2500}, {"nail", 30}, {"coins", 2000}}}});
    const auto box = [] { return BuildingUtils::GetBuildingByType("box_chest"); };
    struct Tapped {
        std::int64_t coins, nails;
    };
    for (const auto [coins, nails] : {Tapped{2010, 20}, Tapped{4010, 30}, Tapped{4510, 30}}) {
        const Vec2 lid = PointOf("cell 52,-17");
        for (int taps = 0; taps < 20 && Amount("coins") < coins; ++taps) Tap(lid), Wait(0.2f);  // an impatient player
        EXPECT_EQ(Amount("coins"), coins);
        EXPECT_EQ(Amount("nail"), nails);
        if (box()) Until("the crate to close again", [&] { return !box()->IsRemoveNow; });
    }
    EXPECT_FALSE(box());
}
