#include "FarmContent.h"
#include "base/Clock.h"
#include "engine/Input.h"
#include "game/core/EventManager.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/core/events/AppEvents.h"
#include "game/friends/FriendUtils.h"
#include "game/greenhouse/GreenhouseBehaviour.h"
#include "game/map/AlertItem.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/ui/PanelSystem.h"
#include "platform/Adverts.h"
#include "played/TestWithBob.h"
#include "records/FarmReplies.h"
#include "records/Social.h"
#include "records/requests/Greenhouse.h"
#include "records/requests/Social.h"
#include "rules/Days.h"
#include "rules/PlayerIds.h"

namespace {

// All parts of the greenhouse can be used without earlier harvests, and vegetables grow in ten minutes.
struct GreenhouseTest : TestWithBob {
    explicit GreenhouseTest(std::vector<Server::NewBuild> there = {{50, -16, "greenhouse"}}) : builds(std::move(there)) {
        content.SetConst("vegetablesGrowDuration", "600");
        for (const std::string what : {"Corruption", "Upgrade", "Worker"})
            content.SetConst("vegetables" + what + "MinPlanting", "0");
        content.SetConst("vegetablesEventInterval", "400");
        content.SetConst("noadsOfferEnable", "false");
        content.SetConst("advUseBoosterInterval", "30");
        content.Write(
            "neighbours",
            R"([{"name": "Hana", "level": 14, "regions": ["_0"], "builds": [{"type": "greenhouse", "x": 50, "y": -16}]}])");
        OpenServer(0, content.Path);
        EnterFarm();
    }
    static GreenhouseBehaviour& House() { return *BuildingUtils::GetBuildingByType("greenhouse")->As<GreenhouseBehaviour>(); }
    static const GreenhouseUtils::Greenhouse& Record() { return *Player().Vegetables->Greenhouses.at(0); }
    void UntilApplied() {
        UntilAnswered();
        Wait(0.5f);
    }
    void Plant() {
        Tap("greenhouse");
        Tap("DialogGreenhouse/ButtonPlant");
        Tap("seed_giant_pumpkin");
        Tap("DialogGreenhousePlantVegetable/ButtonPlant");
        UntilApplied();
    }

    std::vector<Server::NewBuild> builds;
    FarmContent content{{.Level = 17,
                         .Consums = {{"coins", 9000},
                                     {"ruby", 50},
                                     {"brick", 4},
                                     {"plank", 4},
                                     {"water", 2},
                                     {"weight_booster", 1},
                                     {"seed_giant_carrot", 1},
                                     {"seed_giant_pumpkin", 1}},
                         .Custom = {{"barnFilled", 0}, {"siloFilled", 0}},
                         .Builds = builds}};
};

struct GreenhousesTest : GreenhouseTest {
    GreenhousesTest()
        : GreenhouseTest(
              {{50, -16, "greenhouse"}, {56, -16, "greenhouse"}, {46, -18, "mill"}, {54, -10, "decor_giant_pumpkin"}}) {}
};

}  // namespace

TEST_F(GreenhouseTest, AVegetableIsTendedAndHarvested) {
    Plant();
    EXPECT_EQ(Amount("seed_giant_pumpkin"), 0);
    const double planted = House().Vegetable()->Weight;

    const Vec2 potion = PointOf("weight_booster");
    Tap(potion), Wait(0.15f), Tap(potion);
    UntilApplied();
    EXPECT_GT(House().Vegetable()->Weight, planted * 1.04);
    EXPECT_EQ(Amount("weight_booster"), 0);
    EXPECT_FALSE(Adverts::IsOnScreen()) << "a double tap on the last potion starts no advert for another one";
    const double boosted = House().Vegetable()->Weight;
    Input::PretendTouch(true);
    Press(PointOf("weight_booster"));
    Wait(0.6f);
    EXPECT_TRUE(PanelSystem::IsOpen("PanelProductDescription")) << "holding it shows its description";
    Release();
    Input::PretendTouch(false);
    Wait(1);
    EXPECT_FALSE(Adverts::IsOnScreen());
    Tap("weight_booster");
    Until("an advert for the next one", Adverts::IsOnScreen);
    Until("its end", [] { return !Adverts::IsOnScreen(); });
    UntilApplied();
    EXPECT_GT(House().Vegetable()->Weight, boosted * 1.04);
    Wait(40);
    EXPECT_TRUE(Sees("weight_booster/Ads")) << "the next advert is offered while the window is open";
    Tap("DialogGreenhouse/ButtonEnergy");
    Tap("water");
    UntilApplied();
    EXPECT_EQ(Amount("water"), 1);
    EXPECT_EQ(std::int64_t(House().Greenhouse()->Energy.Current), 60);
    Tap("bucket_water");
    Tap("DialogBuyItem/ButtonClose");  // the offer lies above the window of the energy
    Tap("DialogGreenhouseEnergy/ButtonClose");
    Tap("DialogGreenhouse/ButtonUpgrade");
    const std::string before = TextOf("DialogGreenhouseUpgrade/brick");
    ProjectUtils::AddConsum("brick", 1);
    EXPECT_NE(TextOf("DialogGreenhouseUpgrade/brick"), before) << "goods may arrive while the window is open";
    ProjectUtils::RemoveConsum("brick", 1);  // the server doesn't know it
    Tap("DialogGreenhouseUpgrade/ButtonUpgrade");
    UntilApplied();
    EXPECT_EQ(Record().Level, 2);
    Tap("DialogGreenhouse/ButtonClose");

    Until("the vegetable to be ripe", [] { return House().IsComplete(); }, 700);
    Tap("greenhouse");
    UntilApplied();
    EXPECT_TRUE(House().IsReward());
    Tap("DialogGreenhouseReward/ButtonTake");
    Until("the harvest", [] { return House().IsEmpty(); });
    UntilApplied();
    EXPECT_EQ(Player().Vegetables->CollectedVegetablesCount, 1);
    EXPECT_GT(Player().Vegetables->PersonalBest.at("giant_pumpkin").Weight, 400);
    EXPECT_EQ(Amount("seed_giant_pumpkin"), 1) << "it leaves a seed";
}

TEST_F(GreenhouseTest, AHelperIsHiredAndFed) {
    Plant();
    Tap("DialogGreenhouse/ButtonHire");
    for (int i = 0; i < 2; ++i) Tap("ButtonHire1");
    UntilApplied();
    EXPECT_EQ(Amount("ruby"), 47);
    Tap("ButtonFeed");
    Wait(1);
    Tap("DialogBuyItem/BtnRuby");  // the barn has nothing that the helper eats
    UntilApplied();
    EXPECT_TRUE(GreenhouseUtils::IsFed(Record(), GameClock::Now()));
    EXPECT_EQ(TextOf("WorkerTime").substr(0, 4), "59m ") << "fed for four hours, but hired for one";
}

TEST_F(GreenhouseTest, AFriendIsHelpedOnceADay) {
    const std::int64_t other = MakeFriend();
    Tap("ButtonFriends");
    Until("the cards", [&] { return Sees("ButtonTabGift"); });
    Tap(ProjectUtils::GetShortStringID(other));
    Tap("ButtonVisitFriend");
    Until("the friend's farm", [&] { return Session::OnFriendFarm() && Sees("ButtonHome"); });
    Wait(1);

    const auto& theirs = *Global::Instance()->FullData->Player->Vegetables->Greenhouses.at(0);
    ASSERT_TRUE(theirs.Vegetable) << "neighbours always grow something";
    const double weight = theirs.Vegetable->Weight;
    House().CenterCamOnMe(BuildingBehaviour::Zoom::Own);
    for (const int level : {5, 17}) {
        Player().Level = level;
        Wait(1.1f);
        EXPECT_EQ(House().View().Host().AllInChildren<AlertItem>().at(0)->Host().Active(), level == 17)
            << "helping begins with level 17";
    }
    for (int i = 0; i < 2; ++i) {
        Tap("greenhouse");
        UntilApplied();
    }
    EXPECT_EQ(theirs.Vegetable->Weight, weight + 150);
    AdvanceClock(kDay);
    Wait(1.1f);
    EXPECT_TRUE(House().View().Host().AllInChildren<AlertItem>().at(0)->Host().Active())
        << "on the next day the player may help again";
    GoHome();

    // After the game has loaded the farm, other friends may have helped so often that the server refuses more.
    Visit(other);
    Wait(1);
    Global::Instance()->FullData->Player->Vegetables->Greenhouses.at(0)->Logs.clear();
    House().InitGreenhouse();
    House().CenterCamOnMe(BuildingBehaviour::Zoom::Own);
    Wait(1);
    Tap("greenhouse");
    UntilApplied();
    EXPECT_FALSE(Session::NeedsReset()) << "the refusal is shown, but doesn't restart the game";
    GoHome();
}

TEST_F(GreenhouseTest, HelpDuringAVisitIsNotedOnce) {
    Plant();
    Tap("DialogGreenhouse/ButtonClose");
    BefriendBob();
    Visit(BobsId());

    EXPECT_LE(Bob().Send(Requests::GreenhouseHelpToFriend{Record().Bid, Player().ShortUid}).error.Code, 0);
    Until("the news", [] { return !Record().Logs.empty(); });
    const Net::AuthResponse::ReciveDataVegetableFriendHelp known{Record().Bid, 150, Record().Logs.back()};
    EventManager::TriggerEvent(E_ServerEvent{"vegetablesFriendHelp", {ToJson(known)}});  // sent again after a login
    EXPECT_EQ(Record().Logs.size(), 1);
    GoHome();
}

TEST_F(GreenhouseTest, AnEventWaitsUntilItIsAnswered) {
    Plant();
    Tap("DialogGreenhouse/ButtonClose");
    Until("an event", [] { return House().IsEventDue(); }, 400);
    const std::int64_t due = Record().NextEventTime;
    Wait(1);
    Tap("greenhouse");
    Wait(1);
    if (House().InsectSlots.empty()) {
        Tap("Answer3/ButtonChoose");
    } else {
        for (const auto& [slot, insect] : std::map(House().InsectSlots)) Tap("Insect" + slot), Wait(0.6f);
    }
    UntilApplied();
    EXPECT_GT(Record().NextEventTime, due);
    EXPECT_EQ(Record().Logs.back().Type, GreenhouseUtils::VegetableLogType::kPlayerEvent);
    EXPECT_FALSE(Sees("DialogGreenhouseEvent/Title"));
    EXPECT_TRUE(Sees("DialogGreenhouse/Title"));
}

TEST_F(GreenhousesTest, LateAnswersOpenAndCloseNoWindows) {
    const auto late = [this](const auto& asks, const auto& goesOn) {
        isCutOff = true;
        asks();
        Wait(0.5f);
        goesOn();
        Wait(0.5f);
        isCutOff = false;
        UntilApplied();
        Wait(0.5f);
    };
    late([&] { Tap("decor_giant_pumpkin"), Tap("rating"); }, [&] { Tap("ButtonShop"); });
    EXPECT_FALSE(Sees("DialogGreenhouseDecorRating/Title"));
    Tap("DialogShop/ButtonClose");
    late([&] { Tap("decor_giant_pumpkin"), Tap("rating"); }, [&] { Tap("ButtonMoveBuildings"); });
    EXPECT_EQ(Game::Here()->GameMode, GameMode::BuildingMove) << "a window would end the moving of buildings";
    Tap("ButtonStopMoveBuildings");
    late([&] { Tap("decor_giant_pumpkin"), Tap("rating"); }, [] {});
    Tap("DialogGreenhouseDecorRating/ButtonClose");

    std::vector<GreenhouseBehaviour*> houses;
    for (Building* house : BuildingUtils::GetBuildingsByType("greenhouse")) houses.push_back(house->As<GreenhouseBehaviour>());
    for (const std::string seed : {"seed_giant_pumpkin", "seed_giant_carrot"}) {
        houses[seed == "seed_giant_carrot"]->Activate();
        Tap("DialogGreenhouse/ButtonPlant");
        Tap(seed);
        Tap("DialogGreenhousePlantVegetable/ButtonPlant");
        UntilApplied();
        Tap("DialogGreenhouse/ButtonClose");
    }
    Until("both vegetables to be ripe", [&] { return houses[0]->IsComplete() && houses[1]->IsComplete(); }, 700);
    late([&] { houses[0]->Activate(); }, [&] { Tap("mill"); });
    EXPECT_TRUE(houses[0]->IsReward());
    EXPECT_FALSE(Sees("DialogGreenhouseReward/ButtonTake")) << "the mill's panel is open";
    PanelSystem::CloseAll(true);
    Until("the reward", [this] { return Sees("DialogGreenhouseReward/ButtonTake"); }, 3);
    Tap("DialogGreenhouseReward/ButtonClose");

    late([&] { houses[1]->Activate(); }, [&] { Tap("mill"); });
    houses[1]->Activate();
    Tap("DialogGreenhouseReward/ButtonClose");
    Wait(4);
    EXPECT_FALSE(Sees("DialogGreenhouseReward/ButtonTake")) << "the player has closed it";
    houses[0]->Activate();
    const auto takes = [&] { Tap("DialogGreenhouseReward/ButtonTake"), Tap("DialogGreenhouseReward/ButtonClose"); };
    late(takes, [&] { houses[1]->Activate(); });
    EXPECT_TRUE(houses[0]->IsEmpty());
    EXPECT_TRUE(Sees("DialogGreenhouseReward/ButtonTake"));
    ASSERT_EQ(Player().Vegetables->RatingRewards.size(), 1);
    EXPECT_EQ(Player().Vegetables->RatingRewards[0].VegetableId, "giant_carrot")
        << "the reward of the other vegetable hasn't been collected yet";
}

// The player taps a window's button, leaves the window, and opens it again before the reply. What it offers then is over by the
// next tap, which only closes it.
TEST_F(GreenhouseTest, WhatALateReplyHasDoneIsNotOfferedAgain) {
    const auto doTwice = [this](const std::string& window, const char* button, const std::function<void()>& open) {
        isCutOff = true;
        open();
        Tap(window + "/" + button);
        Tap(window + "/ButtonClose");
        open();
        isCutOff = false;
        UntilApplied();
        Tap(window + "/" + button);
        UntilApplied();
        EXPECT_FALSE(Sees(window + "/Title")) << window;
    };
    Tap("greenhouse");
    doTwice("DialogGreenhousePlantVegetable", "ButtonPlant",
            [this] { Tap("DialogGreenhouse/ButtonPlant"), Tap("seed_giant_pumpkin"); });
    doTwice("DialogGreenhouseUpgrade", "ButtonUpgrade", [this] { Tap("DialogGreenhouse/ButtonUpgrade"); });
    EXPECT_EQ(Record().Level, 2);
    Tap("DialogGreenhouse/ButtonClose");
    Until("the vegetable to be ripe", [] { return House().IsComplete(); }, 700);
    Tap("greenhouse");
    UntilApplied();
    Tap("DialogGreenhouseReward/ButtonClose");
    doTwice("DialogGreenhouseReward", "ButtonTake", [this] { Tap("greenhouse"); });
    EXPECT_EQ(Player().Vegetables->CollectedVegetablesCount, 1);
}

TEST_F(GreenhouseTest, AnOpenWindowFollowsTheWeather) {
    Tap("greenhouse");
    Wait(1);
    const std::string yesterday = TextOf("Temperature");
    AdvanceClock(kDay);
    Until("other weather", [&] { return TextOf("Temperature") != yesterday; }, 10);
}
