#include "FarmContent.h"
#include "PlayedTest.h"
#include "SlowLine.h"
#include "engine/Files.h"
#include "engine/Moments.h"
#include "engine/Touchables.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "game/AnalyticsTest.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/MainCameraController.h"
#include "game/net/Operation.h"
#include "game/production/ProduceBehaviour.h"
#include "game/production/SlotUtils.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/UiInfoText.h"
#include "platform/Adverts.h"
#include "records/Slots.h"
#include "records/static/Static.h"

namespace {

// A farm with a mill of three slots, a bakery, and the goods that they need.
struct WorkshopTest : PlayedTest {
    void Open() {
        content.SetConst("advProduceTimeLimit", "120");  // so that adverts can speed up cookies, too
        OpenServer(0, content.Path);
        EnterFarm();
    }
    static Building& The(std::string_view kind) { return *BuildingUtils::GetBuildingByType(kind); }
    static void Make(std::string_view kind, const char* product) {
        The(kind).As<ProduceBehaviour>()->RunProduce(*Session::Config()->FindProduct(product));
    }

    FarmContent content{{.Level = 12,
                         .Consums = {{"wheat", 50},
                                     {"corn", 50},
                                     {"sugarcane", 50},
                                     {"coins", 1000},
                                     {"ruby", 50},
                                     {"egg", 9},
                                     {"sugar", 9},
                                     {"produce_speedup_ticket", 1}},
                         .Custom = {{"siloCapacity", 500}, {"barnFilled", 18}, {"siloFilled", 150}},
                         .Builds = {{.X = 46, .Y = -18, .Type = "mill", .Slots = 3}, {51, -18, "bakery"}}}};
};

}  // namespace

TEST_F(WorkshopTest, TheViewMovesOnlyIfThePanelsOfTheMillNeedRoom) {
    Open();
    auto& camera = *Game::Here()->CamController;
    const BuildingView& mill = The("mill").View;
    const Vec2 place = (mill.Host().WorldPosition() + mill.CenterObject).xy(),
               screen{float(Screen::Width()), float(Screen::Height())};
    struct Case {
        Vec2 at;  // as a share of the screen's size
        bool moves;
    };
    for (const Case& one : {Case{{0.45f, 0.45f}, false}, {{0.93f, 0.5f}, true}, {{0.5f, 0.9f}, true}, {{0.1f, 0.2f}, true}}) {
        SCOPED_TRACE(std::to_string(one.at.x) + " " + std::to_string(one.at.y));
        camera.GoToZoomBySize(place - (one.at - Vec2{0.5f, 0.5f}) * screen * camera.Eye().UnitsPerPixel(), -1);
        Wait(4);
        const Vec2 before = camera.Host().Position().xy();
        Tap("mill");
        Wait(2);
        EXPECT_EQ((camera.Host().Position().xy() - before).Length() > 0.1f, one.moves);
        for (const char* name : {"PanelActions", "PanelSlots"}) {
            const Rect panel = PanelSystem::Get(name)->UnclampedArea();
            EXPECT_GT(panel.w, 0) << name;
            EXPECT_GE(panel.x, -2) << name;
            EXPECT_GE(panel.y, -2) << name;
            EXPECT_LE(panel.Right(), screen.x + 2) << name;
            EXPECT_LE(panel.Top(), screen.y + 2) << name;
        }
        PanelSystem::CloseAll(true);
    }
}

TEST_F(WorkshopTest, AScriptCanCloseALargeQueue) {
    content.SetFarm({.Level = 12, .Consums = {{"wheat", 9}}, .Builds = {{.X = 46, .Y = -18, .Type = "mill", .Slots = 14}}});
    Open();
    Make("mill", "feed_chicken");
    Make("mill", "feed_chicken");
    UntilAnswered();
    Tap("mill");
    Until("its slots", [this] { return Sees("slot14/SlotContent"); });
    Wait(1);
    Do("close");
    EXPECT_EQ(PanelSystem::OpenedCount(), 0);
    EXPECT_EQ(The("mill").Slots[1]->Pid, "feed_chicken") << "closing the panel cancels no work";
}

TEST_F(WorkshopTest, BubblesOfFinishedGoodsStayWhereTheyAreWhileThePlayerTapsThem) {
    Open();
    for (const char* product : {"sugar", "feed_cow", "feed_chicken"}) Make("mill", product);
    UntilAnswered();
    Wait(600);
    std::vector<Vec2> bubbles;
    for (const Touchable& thing : Touchables::All())
        if (thing.Name == "alert" && thing.Reachable) bubbles.push_back({thing.Point.x, float(Screen::Height()) - thing.Point.y});
    ASSERT_EQ(bubbles.size(), 3u);
    for (const Vec2 bubble : bubbles) {
        Tap(bubble);
        Wait(0.4f);
    }
    EXPECT_FALSE(IsWindowOpen("PanelSlots")) << "each tap has hit one of them";
    Until("all three goods", [] { return Amount("sugar") > 9 && Amount("feed_cow") > 0 && Amount("feed_chicken") > 0; });
}

TEST_F(WorkshopTest, TheQueueClosesItsGaps) {
    Open();
    Make("mill", "sugar");
    Make("mill", "feed_cow");
    Make("mill", "feed_chicken");
    UntilAnswered();
    const auto slots = The("mill").Slots;
    EXPECT_EQ(slots[1]->StartTime, SlotUtils::GetEndTime(*slots[0]));
    EXPECT_EQ(slots[2]->StartTime, SlotUtils::GetEndTime(*slots[1]));

    Tap("mill");
    Tap("slot2/ButtonCancel");
    Wait(0.2f);
    EXPECT_EQ(slots[1]->Pid, "feed_cow") << "the first tap only asks";
    Tap("slot3/ButtonCancel");
    Tap("slot2/ButtonCancel");
    Wait(0.2f);
    EXPECT_EQ(slots[1]->Pid, "feed_cow") << "a tap on another card has cancelled the question here";
    Tap("slot2/ButtonCancel");
    Until("the refund", [&] { return slots[1]->Pid.empty(); });
    EXPECT_EQ(Amount("corn"), 50);
    EXPECT_EQ(slots[2]->StartTime, SlotUtils::GetEndTime(*slots[0])) << "earlier by exactly the time of the cancelled goods";
    EXPECT_FALSE(Sees("slot1/ButtonCancel")) << "work that has begun can't be cancelled";

    const std::int64_t start = slots[2]->StartTime;
    UntilAnswered();
    Wait(3);
    Reopen();
    Until("farm");
    EXPECT_EQ(The("mill").Slots[2]->StartTime, start);
    Wait(130);
    Tap("mill");
    Until("the first good", [&] { return Amount("sugar") + Amount("feed_chicken") > 9; });
    Tap("mill");
    Until("both goods", [&] { return Amount("sugar") == 10 && Amount("feed_chicken") == 3; });
}

TEST_F(WorkshopTest, AGoodIsDroppedOnTheWorkshopOrOnOneOfItsSlots) {
    Open();
    const auto& slots = The("mill").Slots;
    Tap("mill");
    Wait(0.5f);
    Drag("PanelActions/sugar", "mill");
    Until("sugar in the first slot", [&] { return slots[0]->Pid == "sugar"; });
    UntilAnswered();
    Drag("PanelActions/feed_cow", "slot2/SlotContent");  // the drag crosses the mill on its way
    Until("feed in the second slot", [&] { return slots[1]->Pid == "feed_cow"; });
    UntilAnswered();
    Drag("PanelActions/sugar", "bakery");
    UntilAnswered();
    EXPECT_EQ(slots[2]->Pid, "") << "dropped somewhere else";

    const auto isTold = [] { return GameUI::Here()->UiInfoText->Host().ActiveSelf(); };
    Tap("mill");
    Drag("PanelActions/sugar", "slot3/SlotContent");
    Until("sugar in the last slot", [&] { return slots[2]->Pid == "sugar"; });
    Wait(0.5f);
    EXPECT_FALSE(isTold()) << "it went into the last free slot";
    Drag("PanelActions/sugar", "slot3/SlotContent");
    EXPECT_TRUE(isTold()) << "all slots are taken";
    Wait(1);
    Tap("bakery");
    Wait(0.4f);
    EXPECT_FALSE(isTold()) << "the message is about the mill";
}

TEST_F(WorkshopTest, ActionsWithoutAConnectionAreAppliedInTheirOrder) {
    Open();
    Make("mill", "sugar");
    UntilAnswered();
    const auto slots = The("mill").Slots;
    isCutOff = true;
    The("mill").As<ProduceBehaviour>()->AxelerateSlot(slots[0], false);
    Wait(5);
    const std::int64_t now = GameClock::Now();
    Make("mill", "feed_cow");
    EXPECT_GT(slots[1]->StartTime, now) << "for all that the game knows, the sugar is still at work";
    Wait(1);
    isCutOff = false;
    UntilAnswered();
    EXPECT_NEAR(double(slots[1]->StartTime), double(now), 1);
}

TEST_F(WorkshopTest, ALateAnswerAfterARestartDoesNoHarm) {
    OpenServer(0, content.Path);
    SlowLine line(Port());
    EnterFarm();
    Make("mill", "sugar");
    UntilAnswered();
    line.Seconds = 8;
    The("mill").As<ProduceBehaviour>()->AxelerateSlot(The("mill").Slots[0], false);
    Operations::Restart();
    Wait(1);
    line.Seconds = 0;
    Moments::Clear();
    Until("farm");
}

TEST_F(WorkshopTest, RubiesNeedASecondTapAndTicketsDoNot) {
    content.SetAfter("newPlayer", R"("produce_speedup_ticket":)", "2");
    Open();
    Make("bakery", "cookies");
    Make("bakery", "bread");
    UntilAnswered();
    const auto slots = The("bakery").Slots;
    Tap("bakery");
    const Vec2 button = PointOf("ButtonTicket");
    Tap(button), Wait(0.2f), Tap(button);
    Until("the cookies", [&] { return SlotUtils::IsComplete(*slots[0]); });
    UntilAnswered();
    EXPECT_EQ(Amount("produce_speedup_ticket"), 1) << "a double tap uses only one";
    EXPECT_LE(slots[1]->StartTime, GameClock::Now()) << "the bread has begun";

    Tap("slot2/ButtonSkip");
    Wait(0.2f);
    EXPECT_EQ(Amount("ruby"), 50);
    Tap("slot2/ButtonSkip");
    Until("the bread", [&] { return SlotUtils::IsComplete(*slots[1]); });
    EXPECT_EQ(Amount("ruby"), 49);

    const Vec2 next = PointOf("slot4/BuySlotContent");  // costs three rubies
    Tap(next), Tap(next);
    Wait(0.4f);
    EXPECT_EQ(Amount("ruby"), 49) << "a double tap doesn't count as an answer to the question";
    Tap("slot4/BuySlotContent");
    Until("the new slot", [&] { return The("bakery").Slots.size() == 4; });
    EXPECT_EQ(Amount("ruby"), 46);
    const std::string told = AnalyticsTest::Told({"analytics"});
    for (const char* once : {"[Additional name = bread] [Additional type = products] [Diamonds = 1]", "[Diamonds = 3]"})
        EXPECT_TRUE(told.find(once) != told.npos && told.find(once) == told.rfind(once)) << once << " in\n" << told;
    Tap("slot6/BuySlotContent");
    Tap("slot6/BuySlotContent");
    Wait(1);
    EXPECT_EQ(The("bakery").Slots.size(), 4u) << "the slot before it has to be bought first";
    Tap("slot1/SlotContent");
    Until("a cookie", [&] { return Amount("cookies") == 1; });
}

TEST_F(WorkshopTest, AnAdvertTakesThePlaceOfTickets) {
    content.SetConst("noadsOfferEnable", "false");
    Open();
    Make("bakery", "cookies");
    Make("bakery", "cookies");
    UntilAnswered();
    const auto slots = The("bakery").Slots;
    Tap("bakery");
    Wait(1);
    EXPECT_FALSE(Sees("ButtonAds")) << "no advert while the player has tickets";
    Tap("ButtonTicket");
    Until("the first", [&] { return SlotUtils::IsComplete(*slots[0]); });
    const std::string adverts = Files::Data("adverts.json");
    Files::Write(adverts, R"({"plays": "closed"})");
    Wait(1.1f);  // until the stand-in reads the file again
    Tap("ButtonAds");
    Until("the advert", Adverts::IsOnScreen);
    Until("the button after an advert that was closed early", [&] { return !Adverts::IsOnScreen() && Sees("ButtonAds"); });
    Files::Remove(adverts);
    Wait(1.1f);
    Tap("ButtonAds");
    Until("the second", [&] { return SlotUtils::IsComplete(*slots[1]); });
    Wait(1);
    EXPECT_FALSE(Sees("ButtonAds"));
    EXPECT_EQ(slots[1]->AdvCounter, 1);
    const std::string told = AnalyticsTest::Told();
    for (const char* what : {"[Object name = bakery] [Additional name = cookies]", "cbp_additional_name = cookies"})
        EXPECT_NE(told.find(what), told.npos) << what << " in\n" << told;
}

TEST_F(WorkshopTest, GoodsAreDraggedIntoFreeSlots) {
    Open();
    Tap("bakery");
    Press(PointOf("bread"));
    for (const char* place :
         {"slot1/SlotContent", "slot2/SlotContent", "slot3/SlotContent", "slot1/SlotContent", "slot4/BuySlotContent"})
        MoveTo(PointOf(place));
    Release();
    UntilAnswered();
    EXPECT_EQ(Amount("wheat"), 50 - 3 * 3) << "each of the three slots gets one, also if the drag crosses it twice";
    Tap("cookies");
    Wait(1);
    EXPECT_EQ(Amount("sugar"), 9) << "no slot is left";
}

TEST_F(WorkshopTest, AFullBarnKeepsTheGoodsInTheMill) {
    Open();
    Make("mill", "sugar");
    Wait(61);
    ProjectUtils::AddConsum("egg", 40);
    Tap("mill");
    Wait(1);
    EXPECT_EQ(Amount("sugar"), 9);
    EXPECT_TRUE(SlotUtils::IsComplete(*The("mill").Slots[0]));
    ProjectUtils::RemoveConsum("egg", 40);
    Tap("slot1/SlotContent");
    Until("the sugar", [&] { return Amount("sugar") == 10; });
}

TEST_F(WorkshopTest, ARefusedProductionIsUndone) {
    Open();
    const auto slots = The("mill").Slots;
    ProjectUtils::AddConsum("weed", 3);  // the server knows of none
    isCutOff = true;
    Make("mill", "fertilizer_crop");
    EXPECT_EQ(slots[0]->Pid, "fertilizer_crop");
    EXPECT_EQ(Amount("weed"), 0);
    Wait(5);
    Make("mill", "sugar");
    EXPECT_GT(slots[1]->StartTime, GameClock::Now());
    isCutOff = false;
    UntilAnswered();
    EXPECT_EQ(ToJson(*slots[0]), ToJson(SlotUtils::Slot{.Id = slots[0]->Id, .Bid = The("mill").Id()}));
    EXPECT_FALSE(slots[0]->NetworkWait);
    EXPECT_LE(slots[1]->StartTime, GameClock::Now()) << "the sugar doesn't wait for work that was refused";
    EXPECT_EQ(Amount("weed"), 3);
    ProjectUtils::RemoveConsum("weed", 3);
    Player().Consums.erase("weed");
}

TEST_F(WorkshopTest, ABonusEndsWhenItsTimeIsOver) {
    Open();
    ProjectUtils::AddConsum("buff_quick_hands", 1);
    EXPECT_EQ(SlotUtils::ProductDuration(MyFarm(), *ProjectUtils::GetProductDataById("sugar"), "mill").Seconds, 45);
    Player().Axels["sugar"] = GameClock::Now() + 3;
    Tap("mill");
    const Object& panel = PanelSystem::Get("PanelActions")->Host();
    EXPECT_TRUE(Sees("Buffs") && panel.Need("Buffs").Active() && panel.Need("sugar").Need("Catalyst").Active());
    Player().Buffs[0]->ExpirationTimer.Duration = 2;
    Until("the end", [&] { return Player().Buffs.empty(); });
    Wait(2);
    EXPECT_FALSE(Sees("Buffs"));
    EXPECT_FALSE(panel.Need("Buffs").Active()) << "the open panel promises no more than there is";
    EXPECT_FALSE(panel.Need("sugar").Need("Catalyst").Active());
    Player().Axels.clear();  // the server doesn't know of it
}
