#include "FarmContent.h"
#include "PlayedTest.h"
#include "game/core/ProjectUtils.h"
#include "game/map/Act.h"
#include "game/map/BuildingUtils.h"
#include "records/Slots.h"

namespace {

// A hive and two bushes with three nectar each. The bees fly every ten seconds.
struct HiveTest : PlayedTest {
    HiveTest() {
        content.Change("productDatas", R"("needLevel": 10, "collectLimit": 60)", R"("needLevel": 10, "collectLimit": 3)");
        content.SetConst("nectarInterval", "10");
    }
    static std::size_t Bushes() { return BuildingUtils::GetBuildingsByType("honey_bush").size(); }

    FarmContent content{{.Level = 12,
                         .Consums = {{"coins", 100}, {"ruby", 50}, {"axe", 2}},
                         .Custom = {{"barnFilled", 0}, {"siloFilled", 0}},
                         .CustomNow = {"nectarTimer"},
                         .Builds = {{50, -16, "hive"}, {52, -17, "honey_bush"}, {50, -18, "honey_bush"}}}};
};

}  // namespace

TEST_F(HiveTest, NectarBecomesHoneyUntilTheBushesAreDry) {
    OpenServer(0, content.Path);
    EnterFarm();
    Tap("hive");
    Until("the amount of honey", [&] { return TextOf("PanelSlotProcess/Timer") == "2 / 6"; });
    Do("close");
    Tap("cell 52,-17");
    Until("the honey", [] { return BuildingUtils::GetBuildingByType("hive")->FirstSlot()->Count == 6; });
    Wait(1.5f);
    EXPECT_TRUE(CanTouch("axe")) << "the panel of the bush is still open";
    Tap("hive");
    Until("a glass of honey", [] { return Amount("honey") == 1; });
    UntilAnswered();

    Tap("hive");
    EXPECT_FALSE(Sees("PanelSlotProcess/Timer")) << "nothing more will come";
    for (const char* bush : {"cell 52,-17", "cell 50,-18"}) {
        const std::size_t before = Bushes();
        Tap(bush);
        Tap("axe");
        Until("the bush to be gone", [&] { return Bushes() < before; });
    }
    EXPECT_EQ(Amount("axe"), 0);
}

TEST_F(HiveTest, HoneyThatIsReadyCostsNoRubies) {
    OpenServer(0, content.Path);
    EnterFarm();
    const auto hive = BuildingUtils::GetBuildingByType("hive")->FirstSlot();
    Until("four of six portions", [&] { return hive->Count == 4; });
    Tap("hive");
    Until("the last second before the bees fly",
          [] { return GameClock::Now() >= ProjectUtils::GetPlayerCustomLong(Custom::NectarTimer) + 9; });
    isCutOff = true;
    Until("the request for the rest", [] { return IsAsked("nectar"); });
    Tap("ButtonSkip");
    Tap("ButtonOK");
    Wait(0.5f);
    isCutOff = false;
    UntilAnswered();
    EXPECT_EQ(Amount("ruby"), 50);
    Tap("hive");
    Until("a glass of honey", [] { return Amount("honey") == 1; });
}

TEST_F(HiveTest, GivesTheHoneyOfAllItsSlots) {
    content.Change("productDatas", R"("needLevel": 10, "collectLimit": 3)", R"("needLevel": 10, "collectLimit": 9)");
    content.SetConst("nectarInterval", "3");
    content.Change("buildDatas", R"("produce": ["honey"], "startSlots": 1)", R"("produce": ["honey"], "startSlots": 2)");
    OpenServer(0, content.Path);
    EnterFarm();
    const auto& places = BuildingUtils::GetBuildingByType("hive")->Slots;
    Until("the honey", [&] { return std::ranges::all_of(places, [](const auto& slot) { return slot->Count == 6; }); });
    Wait(1);
    for (int glass = 1; glass <= 2; ++glass) {
        Tap("hive");
        Until("a glass of honey", [&] { return Amount("honey") == glass; });
        UntilAnswered();
    }
}
