#include "FarmContent.h"
#include "base/Lookup.h"
#include "engine/Files.h"
#include "game/core/GameClock.h"
#include "game/core/GameFarm.h"
#include "game/map/BuildingUtils.h"
#include "game/sea/LighthouseBehaviour.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "played/SeaTest.h"

using namespace LighthouseUtils;

namespace {

// Each trailer asks for wheat, apples and eggs. The player has no eggs.
struct LighthouseTest : SeaTest {
    void Enter(const std::string& building) {
        content.SetFarm({.Level = 11,
                         .Consums = {{"coins", 5000},
                                     {"ruby", 200},
                                     {"lighthouse_box_ticket", 1},
                                     {"wheat", 90},
                                     {"apple", 90},
                                     {"brick", 5},
                                     {"paint", 5}},
                         .Custom = {{"barnCapacity", 9000}, {"siloCapacity", 9000}, {"barnLevel", 1}, {"siloLevel", 1}},
                         .Builds = {{78, 12, building}, {46, -12, "field"}}});
        content.SetConst("noadsOfferEnable", "false");
        std::string rows;
        for (int carriage = 0; carriage < 4; ++carriage)
            rows +=
                std::string(carriage ? "," : "[") + R"({"order": )" + std::to_string(carriage) +
                R"(, "level": 11, "skipTime": 300, "coins": 70, "xp": 5, "products": [{"type": "wheat", "min": 2, "max": 2, "prob": 1},
                {"type": "apple", "min": 2, "max": 2, "prob": 1}, {"type": "egg", "min": 2, "max": 2, "prob": 1}]})";
        content.Write("lighthouseDatas", rows + "]");
        OpenServer(0, content.Path);
        EnterFarm();
    }
    static LighthouseBehaviour& Tower() { return *LighthouseBehaviour::Here(); }
    static const Lighthouse& Truck() { return *Player().Lighthouse; }
    static Phase Now() { return PhaseOf(Truck(), GameClock::Now()); }

    FarmContent content{NewPlayer{}};
};

TEST_F(LighthouseTest, IsRepairedAndSendsItsTruckWithFullTrailers) {
    Enter("lighthouse_repair");
    EXPECT_FALSE(Sees("ButtonLighthouse"));
    BuildingUtils::GetBuildingByType("lighthouse_repair")->Behavior->CenterCamOnMe(BuildingBehaviour::Zoom::Own);
    Tap("lighthouse_repair");
    Tap("ButtonRepair");
    Until("the lighthouse", [] { return LighthouseBehaviour::Here(); });
    EXPECT_FALSE(Tower().IsDialogShowOnActivate()) << "the truck is still arriving";
    Wait(10);
    EXPECT_EQ(" Box Sign Countdown", SignsOn("ButtonLighthouse"));

    Tap("truck");
    Until("the window", [] { return DialogSystem::IsOpen("DialogLighthouse"); });
    const std::int64_t trailers = CarriageCount(Truck());
    std::int64_t eggs = 0;
    for (std::int64_t i = 0; i < 3 * trailers; ++i) {
        Until("the window's button", [this] { return Sees("DialogLighthouse/ButtonFill"); });
        const bool egg = Truck().Boxes[std::size_t(i)].Type == "egg";
        Tap("DialogLighthouse/ButtonFill");
        if (egg) Wait(1), Tap(eggs++ ? "DialogBuyItem/BtnRuby" : "ButtonTicket");
        UntilAnswered();
        ASSERT_EQ(i + 1, Truck().Filled);
    }
    EXPECT_EQ(0, Amount("lighthouse_box_ticket"));
    EXPECT_EQ(90 - 2 * trailers, Amount("wheat"));
    UntilAnswered();
    ASSERT_EQ(Phase::InTheWay, Now()) << "the full truck leaves by itself";
    Wait(3);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogLighthouse"));
    Wait(8);
    EXPECT_EQ(" Countdown", SignsOn("ButtonLighthouse"));

    Tap("ButtonLighthouse");
    const auto rubies = Amount("ruby"), price = GetSkipPrice(MyFarm()).Amount;
    Wait(1);
    Tap("PanelLighthouseProcess/ButtonSkip");
    EXPECT_EQ(rubies, Amount("ruby")) << "rubies are spent only after a second tap";
    Tap("PanelLighthouseProcess/ButtonOK");
    UntilAnswered();
    EXPECT_EQ(rubies - price, Amount("ruby"));
    ASSERT_EQ(Phase::Back, Now());
    Wait(10);
    EXPECT_EQ(" Badge", SignsOn("ButtonLighthouse"));

    const auto coins = Amount("coins"), brought = Truck().Rewards.front().Amount;
    Tap("ButtonLighthouse");
    Wait(2);
    Tap("ButtonReward");
    UntilAnswered();
    EXPECT_EQ(coins + brought, Amount("coins"));
    EXPECT_EQ(Phase::Filling, Now());
    EXPECT_EQ(0, Truck().Filled);
    Tap("ButtonLighthouse");
    Until("the next order", [] { return DialogSystem::IsOpen("DialogLighthouse"); });
    const std::string told = Files::Read(Files::Data("platform/analytics.log")).value_or("");
    std::size_t at = 0;
    for (const char* status : {"completed send", "completed arrived", "completed collected", "generated", "opened"}) {
        at = told.find(std::string("Status = ") + status, at);
        ASSERT_NE(at, told.npos) << status;
    }
}

TEST_F(LighthouseTest, LeavesWhenItsTimeIsUp) {
    content.SetConst("orderTime_lighthouse", "200");
    Enter("lighthouse");
    Tap("ButtonLighthouse");
    Tap("DialogLighthouse/ButtonFill");
    if (Truck().Boxes[0].Type == "egg") Tap("ButtonTicket");
    UntilAnswered();
    Wait(1);
    Tap("DialogLighthouse/ButtonStart");
    Wait(1);
    ASSERT_TRUE(DialogSystem::IsOpen("DialogConfirm"));
    PassTime(200);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogConfirm"));
    EXPECT_FALSE(DialogSystem::IsOpen("DialogLighthouse"));
    EXPECT_EQ(Phase::InTheWay, Now());
    PassTime(300);
    Wait(2);
    Tap("ButtonLighthouse");
    isCutOff = true;
    Tap("ButtonReward");
    Tap("ButtonLighthouse");
    isCutOff = false;
    UntilAnswered();
    Wait(1);
    EXPECT_TRUE(CanTouch("ButtonFill")) << "the open window shows the next order";

    const auto expire = Truck().Expire.StartTime;
    Tower().FillBox(FindBy(Truck().Boxes, &LighthouseBox::Type, "egg")->Order, {});
    Wait(1);
    ASSERT_TRUE(DialogSystem::IsOpen("DialogBuyItem")) << "there are no eggs";
    PassTime(200);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogBuyItem")) << "the truck has left without the eggs";
    ASSERT_EQ(Phase::InTheWay, Now()) << "the truck leaves without the player";
    EXPECT_TRUE(Truck().Rewards.empty());
    PassTime(302);
    EXPECT_EQ(Phase::Filling, Now()) << "an empty truck begins its next order by itself";
    EXPECT_GT(Truck().Expire.StartTime, expire);
}

TEST_F(LighthouseTest, ALateAnswerForItsTruckClosesNoOtherPanel) {
    Enter("lighthouse");
    Tower().LighthouseStart();
    UntilAnswered();
    Wait(11);
    Tap("ButtonLighthouse");
    Wait(1);
    isCutOff = true;
    Tap("PanelLighthouseProcess/ButtonSkip");
    Tap("PanelLighthouseProcess/ButtonOK");
    BuildingUtils::GetBuildingByType("field")->Behavior->Activate();
    Wait(1);
    isCutOff = false;
    UntilAnswered();
    Wait(1);
    EXPECT_NE(Phase::InTheWay, Now());
    EXPECT_TRUE(PanelSystem::IsOpen("PanelActions"));
}

TEST_F(LighthouseTest, ItsWindowClosesWhenTheTruckLeavesAfterAll) {
    Enter("lighthouse");
    Tap("ButtonLighthouse");
    isCutOff = true;
    const auto start = [this] { Tap("DialogLighthouse/ButtonStart"), Wait(1); };
    start();
    Tap("ButtonYes");
    Wait(1);
    Tap("ButtonLighthouse");  // the server hasn't answered yet
    Wait(1);
    start();
    ASSERT_TRUE(DialogSystem::IsOpen("DialogConfirm"));
    isCutOff = false;
    UntilAnswered();
    Wait(2);
    EXPECT_EQ(Phase::InTheWay, Now());
    EXPECT_FALSE(DialogSystem::IsOpen("DialogLighthouse"));
    EXPECT_FALSE(DialogSystem::IsOpen("DialogConfirm"));
}

}  // namespace
