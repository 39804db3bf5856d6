#include "guide/GuideTest.h"
#include "FarmContent.h"
#include "base/Clock.h"
#include "base/Lookup.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Collider.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/Session.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/MineEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/guide/Places.h"
#include "game/map/ArrowAlert.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/GoToRules.h"
#include "game/map/MainCameraController.h"
#include "game/net/PlayerUtils.h"
#include "game/orders/BoatPierBehaviour.h"
#include "game/orders/PierOrders.h"
#include "game/production/PanelActions.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "rules/GuideSteps.h"
#include "rules/Orders.h"

TEST_F(GuideTest, GoesOnWhereTheGameWasLeft) {
    EnterFarm();
    for (std::string_view step : {"harvest", "seed", "barn", "build_chicken", "buy_chicken", "fields"}) {
        FollowUntil(step);
        for (int i = 0; i < 3; ++i) FollowOnce();  // so far that the next step has begun
        Wait(6);                                   // until the device has saved its data
        Reopen();
        Until("farm");
    }
    FollowUntil("wheat");
}

TEST_F(GuideTest, BeginsAnewWhereTheFarmIsANewOne) {
    EnterFarm();
    FollowUntil("seed");
    PlayerUtils::NullMe({}, {});  // another device may do this, or the server after a long time
    UntilAnswered();
    Reopen();
    Until("farm");
    EXPECT_NE(HeardUntil("harvest").find(LocalizeManager::Get("tutor.intro.2")), std::string::npos);
}

TEST_F(GuideTest, ZoomsInOnTheHens) {
    EnterFarm();
    FollowUntil("build_chicken");
    for (int i = 0; i < 2; ++i) Game::Here()->CamController->ZoomOut();
    Wait(1);
    const float before = Camera::Main()->Size;
    FollowUntilHolds([&] { return CanTouch("PanelActions/place"); });
    EXPECT_LT(Camera::Main()->Size, before * 0.8f) << "the hen house was in sight, but hens are small";
}

TEST_F(GuideTest, LeadsToNoMoreThanThreeHensAlsoWithASlowConnection) {
    EnterFarm();
    FollowUntil("build_chicken");
    FollowUntilHolds([&] { return CanTouch("PanelActions/place"); });
    isCutOff = true;
    for (int acts = 0; acts < 8; ++acts) FollowOnce();
    isCutOff = false;
    UntilAnswered();
    EXPECT_EQ(BuildingUtils::GetBuildingByType("hen_house")->Slots.size(), 3u);
}

TEST_F(GuideTest, ShowsNoArrowToACustomerWhoHasLeft) {
    EnterFarm();
    FollowUntil("lucas");
    Wait(2);
    const Object* sign = GameUI::Here()->Indicators->Find("indicator_lucas");
    EXPECT_FALSE(sign && sign->ActiveSelf());
}

TEST_F(GuideTest, CanBeFollowedInSpiteOfRandomTaps) {
    EnterFarm();
    restless = true;
    FollowUntil("irma");
}

TEST_F(GuideTest, SkipsStepsThatAreAlreadyDone) {
    EnterFarm();
    Until("TutorialAlfred/ButtonNext");
    Tap("TutorialAlfred/ButtonNext");
    EXPECT_EQ(TextOf("TutorialAlfred/Text").substr(0, 12), "Good morning") << "the first tap only ends the typing";
    FollowUntilHolds([&] { return Sees("field"); });
    FollowUntilHolds([] { return ArrowAlert::Leading(); });
    const ArrowAlert& arrow = *ArrowAlert::Leading();
    EXPECT_TRUE(arrow.GetInParents<BuildingView>()->Get<PolygonCollider>()->Contains(arrow.Host().WorldPosition().xy()))
        << "the arrow stands on the field";
    for (const char* site : {"barn_repair", "silo_repair"}) {
        Tap(site);
        Tap("brush");
        Wait(3);
    }
    Tap("field");
    Drag("sickle", "field");  // a stroke that doesn't reach all fields
    Wait(2);
    EXPECT_TRUE(ArrowAlert::Leading()) << "it points at the next field";
    FollowUntil("seed");
    Until("both steps are skipped", [&] { return IsDone("silo"); }, 10);
}

// The shop highlights the hen house before the guide speaks of it, so the player may buy it too early.
TEST_F(GuideTest, DoesNotAskForABuildingThatIsUnderConstruction) {
    EnterFarm();
    FollowUntil("seed");
    Tap("ButtonShop");
    Tap("hen_house/BuyButton");
    Tap("ButtonOK");
    const std::string heard = HeardUntil("build_chicken");
    EXPECT_EQ(heard.find(LocalizeManager::Get("tutor.chicken.1")), heard.npos) << heard;
    EXPECT_NE(heard.find(LocalizeManager::Get("tutor.chicken.1-1")), heard.npos) << heard;
}

TEST_F(GuideTest, ItsArrowAlwaysTouchesItsTargetWhileItBounces) {
    EnterFarm();
    const auto follow = [this](std::string_view step, std::string_view kind) {
        FollowUntil(step);
        const auto isThere = [kind] {
            const ArrowAlert* arrow = ArrowAlert::Leading();
            return arrow && arrow->Host().Active() && arrow->GetInParents<BuildingView>()->Kind().starts_with(kind);
        };
        FollowUntilHolds(isThere);
        Wait(1);  // the arrow may have been there before the guide has finished speaking
        const BuildingView* wanted = ArrowAlert::Leading()->GetInParents<BuildingView>();
        for (int i = 0; i < 12; ++i, Wait(0.1f)) {
            const auto below = Collider::NearestAt(ArrowAlert::Leading()->Tip());
            EXPECT_TRUE(!below.empty() && below.front()->GetInParents<BuildingView>() == wanted) << kind;
        }
    };
    follow("sugar_start", "lucas");  // the arrow to him points through a bubble
    follow("autoCompleteProduction", "pier_repair");
}

TEST_F(GuideTest, PointsAtTheSickleWhenRipeCropsHideTheEmptyFields) {
    EnterFarm();
    FollowUntilHolds([] { return GuidePlaces::HasHeard(62); });
    auto fields = BuildingUtils::GetBuildingsByType("field");
    std::ranges::sort(fields, {}, [](const Building* field) {
        const Vec2 at = field->View.Host().WorldPosition().xy();
        return std::pair(at.y, at.x);
    });
    const auto use = [&](std::string_view tool, std::size_t count) {  // on the front fields
        for (std::size_t i = 0; i < count; ++i) {
            Tap(NameOf(fields[i]->View));
            Wait(0.5f);
            if (CanTouch(tool)) Tap(tool);
        }
    };
    Tap("TutorialAnimations/ButtonNext");
    use("sickle", fields.size());
    use("sugarcane", 4);
    Wait(60);  // until it is ripe
    PanelSystem::CloseAll(true);
    Wait(1);
    const Vec2 tip = Camera::Main()->ToScreen(ArrowAlert::Leading()->Tip());
    Tap(Vec2{tip.x, float(Screen::Height()) - tip.y});
    Wait(1);
    const auto* arrow = World::FindComponent<ArrowUIAlert>();
    ASSERT_TRUE(arrow && arrow->IsShown());
    EXPECT_EQ(arrow->Target()->Name, "sickle");
}

// The workshop's panels cover its bubble, and an arrow to it.
TEST_F(GuideTest, PointsIntoThePanelAtGoodsThatAreReady) {
    EnterFarm();
    FollowUntil("mill");
    FollowUntilHolds([&] { return CanTouch("slot1/ButtonSkip"); });
    Tap("slot1/ButtonSkip");
    Wait(1);
    const auto* arrow = World::FindComponent<ArrowUIAlert>();
    ASSERT_TRUE(arrow && arrow->IsShown());
    const Vec2 tip = arrow->Tip();
    Tap(Vec2{tip.x, float(Screen::Height()) - tip.y});
    Until("the sugar", [&] { return IsDone("sugar_start"); }, 10);
}

TEST_F(GuideTest, DoesNotMoveTheViewWhileThePlayerWorks) {
    EnterFarm();
    FollowUntil("seed");
    FollowUntilHolds([&] { return CanTouch("brush"); });
    Wait(2);
    const float near = Camera::Main()->Size;
    Tap("brush");
    Tap("field");  // instead of going on to the silo
    Wait(2);
    EXPECT_FLOAT_EQ(Camera::Main()->Size, near) << "the player's next tap would miss";
    const Vec2 view = Camera::Main()->Host().WorldPosition().xy();
    Until("the barn's step", [&] { return IsDone("barn"); }, 10);
    Wait(4);
    EXPECT_EQ(Camera::Main()->Host().WorldPosition().xy(), view);
}

TEST_F(GuideTest, IsSilentDuringAVisit) {
    EnterFarm();
    constexpr std::int64_t kNeighbour = 1001;
    Game::Here()->GotoFriend(kNeighbour);
    Until("the neighbour's farm", [&] { return Session::OnFriendFarm() && Sees("ButtonHome"); });
    Wait(3);
    EXPECT_FALSE(Sees("TutorialAlfred"));
    EXPECT_FALSE(ArrowAlert::Leading());
    Log("a visit");
    Tap("ButtonHome");
    Until("the own farm", [&] { return !Session::OnFriendFarm() && CanTouch("TutorialAlfred/ButtonNext"); });
}

// `Begin` opens a farm on which the guide's steps up to `last` are done.
class LaterGuideTest : public GuideTest {
 protected:
    void Begin(std::string_view last, int level, const std::string& gone = {}) {
        std::string farm = *Files::Read(Files::Content("config/newPlayer.json")), steps;
        const auto set = [&farm](const std::string& from, const std::string& to) {
            const std::size_t at = farm.find(from);
            ASSERT_NE(at, farm.npos) << from;
            farm.replace(at, from.size(), to);
        };
        for (std::string_view step : kGuideSteps) {
            steps += (steps.empty() ? "\"" : ", \"") + std::string(step) + "\"";
            if (step == last) break;
        }
        set("\"level\": 1", "\"level\": " + std::to_string(level));
        set("\"coins\": 250",
            "\"coins\": " + std::to_string(coins) +
                ", \"wheat\": 20, \"corn\": 20, \"sugarcane\": 20, \"egg\": 10, \"sugar\": 9, \"paint\": 9, \"brick\": 9, "
                "\"lantern\": 1, \"bolt\": " +
                std::to_string(bolts));
        set("\"xp\": 0", "\"xp\": " + std::to_string(xp));
        set("\"nail\": 2, \"plank\": 2", "\"nail\": 9, \"plank\": 9");
        set("\"oneoff\": []", "\"oneoff\": [" + steps + "]");
        set("\"custom\": {", "\"custom\": {" + custom);
        if (!lacks.empty()) set("\"" + lacks + "\": ", "\"" + lacks + "\": 0, \"map_piece\": ");
        for (const std::string kind : {"barn", "silo", "pier"}) set("\"type\": \"" + kind + "_repair", "\"type\": \"" + kind);
        if (!gone.empty()) set("\"type\": \"" + gone + "\"", "\"type\": \"bench\"");
        _content = std::make_unique<FarmContent>(farm, news);
        OpenServer(0, _content->Path);
        EnterFarm();
    }
    int coins = 50000, bolts = 9, xp = 0;
    std::string custom;  // more custom values of the player's record
    std::string lacks;   // a tool that the player doesn't have
    bool news = false;   // the calendar's window opens over the farm

 private:
    std::unique_ptr<FarmContent> _content;
};

// A conversation fills the screen, so it begins only when the player does nothing.
TEST_F(LaterGuideTest, PeopleTalkOnlyToAPlayerWhoDoesNothing) {
    Begin(*std::rbegin(kGuideSteps), 12);
    const auto talks = [] { return DialogSystem::IsOpen("DialogNPC"); };
    auto& heard = DataStoreManager::Instance().Data()->WatchedNPCDialogs;
    constexpr Vec2 kMeadow{640, 200};
    for (int i = 0; i < 30; ++i) Tap(kMeadow), Wait(0.8f), DialogSystem::CloseAll(true);
    ASSERT_TRUE(heard.empty()) << "the player is busy";
    Until("the day's first talk", talks, 30);
    for (int i = 0; i < 30; ++i) Wait(1), DialogSystem::CloseAll(true);  // other windows that greet the player
    heard.clear();
    const auto looksOn = [&](float seconds) {
        for (; seconds > 0 && !talks(); seconds -= 0.5f) Wait(0.5f);
        return talks();
    };
    EventManager::TriggerEvent(E_RegionBuy{});
    for (int i = 0; i < 25; ++i) {
        Tap(kMeadow);
        Wait(0.8f);
        ASSERT_FALSE(talks()) << "the player is busy";
    }
    ASSERT_TRUE(looksOn(10));
    EXPECT_EQ(heard, std::vector<std::string>{"new_land"});
    const std::string first = LocalizeManager::Get("talk.new_land.1");
    Tap(kMeadow);  // a tap that was meant for the farm
    Wait(0.6f);
    Tap("DialogNPC/Anywhere");
    Wait(0.1f);
    EXPECT_TRUE(Sees(first)) << "a tap right after it has opened doesn't count";
    Wait(1.5f);
    for (int i = 0; i < 6 && talks(); ++i) Tap("DialogNPC/Anywhere"), Wait(0.5f);
    ASSERT_FALSE(talks());

    EventManager::TriggerEvent(E_CompletePierOrder{});
    EXPECT_FALSE(looksOn(15)) << "not right after the last conversation";
    AdvanceClock(15 * 60);
    EventManager::TriggerEvent(E_CompletePierOrder{});
    EXPECT_TRUE(looksOn(15));

    DialogSystem::CloseAll(true);
    for (int land = 2; land <= 3; ++land) EventManager::TriggerEvent(E_RegionBuy{});
    EventManager::TriggerEvent(E_SubmarinePierStart{});
    EventManager::TriggerEvent(E_TunnelRoadOrderComplete{});
    EventManager::TriggerEvent(E_ChangeLevel{.value = 12});
    Reopen();
    Until("farm");
    EXPECT_TRUE(looksOn(60)) << "the conversation about the new level was still due when the game was closed";
    EXPECT_EQ(DataStoreManager::Instance().Data()->WatchedNPCDialogs.back(), "level_12");

    DialogSystem::CloseAll(true);
    DataStoreManager::Instance().Data()->LastVisitDay = 0;  // as if the player had been here on another device
    Reopen();
    Until("farm");
    EXPECT_FALSE(looksOn(30)) << "the first conversation of this day has taken place";
}

struct Chapter {
    std::string_view last;  // the last finished step
    int level;
    std::string_view until;
    std::string tool = {};  // a tool that the player has used up
    friend void PrintTo(const Chapter& one, std::ostream* out) { *out << one.until; }
};
class GuideChapterTest : public LaterGuideTest, public ::testing::WithParamInterface<Chapter> {};

TEST_P(GuideChapterTest, IsFollowedToItsEnd) {
    lacks = GetParam().tool;
    Begin(GetParam().last, GetParam().level);
    FollowUntil(GetParam().until);
}

struct Remark {
    std::string_view last;  // the last finished step
    int level;
    const char* window;  // the window that the guide explains
    std::string_view step;
    friend void PrintTo(const Remark& one, std::ostream* out) { *out << one.step; }
};
class GuideRemarkTest : public LaterGuideTest, public ::testing::WithParamInterface<Remark> {};

TEST_P(GuideRemarkTest, ComesAgainAfterARestart) {
    const auto& [last, level, window, step] = GetParam();
    Begin(last, level);
    const auto speaks = [&] { return Sees("TutorialAlfred/ButtonNext") && DialogSystem::IsOpen(window); };
    FollowUntilHolds(speaks);
    Wait(6);  // until the device has saved its data
    Reopen();
    Until("farm");
    FollowUntilHolds(speaks);
    FollowUntil(step);
}

INSTANTIATE_TEST_SUITE_P(, GuideRemarkTest,
                         ::testing::Values(Remark{"level_8", 8, "DialogRepair", "lighthouse_repair"},
                                           Remark{"level_15", 15, "DialogDailyRating", "rating"}),
                         [](const auto& remark) { return std::string(remark.param.step); });

TEST_F(LaterGuideTest, DoesNotAskForAChestToBeMovedTwice) {
    Begin("stone", 5);
    const auto leadsToChest = [] {
        const auto* arrow = ArrowAlert::Leading();
        return arrow && arrow->GetInParents<BuildingView>()->Kind().ends_with("chest");
    };
    FollowUntilHolds(leadsToChest);
    const auto* chest = ArrowAlert::Leading()->GetInParents<BuildingView>();
    const Vec2 at = chest->Host().WorldPosition().xy();
    while (chest->Host().WorldPosition().xy() == at) CanTouch(NameOf(*chest)) ? Carry(NameOf(*chest)) : void(FollowOnce());
    FollowUntil("move_end");
    EXPECT_EQ(Skipped(), (std::vector<std::string>{"move", "move_end"}));
}

TEST_F(LaterGuideTest, KeepsTheLandAroundAChestInSightThatIsToBeMoved) {
    Begin("chest_unlock", 5);
    const float before = Camera::Main()->Size;
    FollowUntil("move");
    EXPECT_NEAR(Camera::Main()->Size, before, 1);
}

TEST_F(LaterGuideTest, SkipsAChestThatIsGoneMeanwhile) {
    Begin("chest_unlock", 5);
    Wait(20);
    for (Building* chest : BuildingUtils::GetBuildingsByGroup("chest")) chest->IsRemoveNow = true;
    FollowUntil("friend_invitation");
    EXPECT_EQ(Skipped(), (std::vector<std::string>{"move", "move_end"}));
}

TEST_F(LaterGuideTest, TeachesOneThingAtATime) {
    Begin("stone", 5);
    FollowUntil("chest");
    const auto speaks = [this] { return Sees("TutorialAlfred/Text"); };
    for (int i = 0; i < 20 && !speaks(); ++i) Wait(1);
    EXPECT_FALSE(speaks()) << "the player has just been told something else";
    const std::string tree = NameOf(GuidePlaces::Tree()->View);
    Find(tree);
    Tap(tree);
    Until("the guide speaks of the saw", speaks, 4);
}

TEST_F(LaterGuideTest, DoesNotCloseAWindowThatOpenedByItself) {
    Begin("level_6", 6);
    const auto leadsTo = [](std::string_view widget) {
        const auto* arrow = World::FindComponent<ArrowUIAlert>();
        return arrow && arrow->IsShown() && arrow->Target()->Name == widget;
    };
    FollowUntilHolds([&] { return leadsTo("ButtonShop"); });
    DialogSystem::Open("DialogBoatRentalBegin");
    Wait(10);
    EXPECT_FALSE(leadsTo("ButtonClose"));
}

TEST_F(LaterGuideTest, DoesNotExplainAWindowThatWasClosedAtOnce) {
    Begin("move_end", 5);
    FollowUntilHolds([] { return DialogSystem::IsOpen("DialogAddFriends"); });
    Tap("DialogAddFriends/ButtonClose");
    Until("TutorialAlfred/ButtonNext");
    EXPECT_EQ(TextOf("TutorialAlfred/Text"), LocalizeManager::Get("tutor.friendInvitation.4")) << "it goes on with the next text";
}

// The chat opens above the list. Other news waits until the player has read it.
TEST_F(LaterGuideTest, ExplainsTheFriendsListAsSoonAsItIsOpen) {
    Begin("move_end", 5);
    FollowUntilHolds(GuidePlaces::SeesFriends);
    Until("the guide speaks of the list", [this] { return Sees(LocalizeManager::Get("tutor.friendInvitation.2")); }, 3);
}

TEST_F(LaterGuideTest, StopsExplainingAWindowThatCloses) {
    Begin("grass", 4);
    const auto speaksOfIt = [this] { return Sees(LocalizeManager::Get("tutor.pierGifts.2")); };
    FollowUntilHolds(speaksOfIt);
    DialogSystem::Close("DialogBoatPier");
    Until("the guide goes on", [&] { return !speaksOfIt(); }, 3);
    FollowUntil("gifts");
}

TEST_F(LaterGuideTest, ExplainsPresentsAlsoAfterAQuickLookAtThem) {
    Begin("grass", 4);
    Find("pier");
    Tap("pier");
    Wait(1);
    Tap("DialogBoatPier/ButtonClose");
    EXPECT_NE(HeardUntil("gifts").find(LocalizeManager::Get("tutor.pierGifts.2")), std::string::npos);
}
TEST_F(LaterGuideTest, InvitesFriendsAlsoIfTheirListWasOpenedBefore) {
    Begin("move_end", 5);
    for (int i = 0; i < 2; ++i) Tap("ButtonFriends"), Wait(2);
    EXPECT_NE(HeardUntil("friend_invitation").find("You are not alone"), std::string::npos);
}

TEST_F(LaterGuideTest, IsSilentAboutACatalystThatIsUnderConstruction) {
    Begin("level_34", 34);
    for (const char* button : {"ButtonShop", "catalyst/BuyButton", "ButtonOK"}) Tap(button);
    EXPECT_EQ(HeardUntil("catalyst"), "");
}

TEST_F(LaterGuideTest, ShowsNoArrowAfterExplainingThePresents) {
    Begin("grass", 4);
    FollowUntil("gifts");
    Wait(8);
    EXPECT_FALSE(ArrowAlert::Leading());
}

TEST_F(LaterGuideTest, WaitsForConversationsOfOtherPeople) {
    news = true;
    Begin("grass", 4);
    Until("Take");
    Wait(5);
    Tap("Take");
    Until("somebody speaks", [] { return DialogSystem::IsTalking(); });
    EXPECT_TRUE(DialogSystem::IsOpen("DialogNPC"));
}

TEST_F(LaterGuideTest, WaitsForConversationsThatBecameDueWhileItWaited) {
    Begin("level_4", 4);
    for (const bool greets : {true, false}) FollowUntilHolds([=] { return DialogSystem::IsOpen("DialogNPC") == greets; });
    Tap("ButtonShop");
    Until("the guide waits", [] { return DialogSystem::IsQueued("TutorialAlfred"); });
    EventManager::TriggerEvent(E_RegionBuy{});
    Tap("DialogShop/ButtonClose");
    Until("somebody speaks", [] { return DialogSystem::IsTalking(); });
    EXPECT_TRUE(DialogSystem::IsOpen("DialogNPC"));
}

TEST_F(LaterGuideTest, ShowsHowToEarnWhatTheShopAsksFor) {
    coins = 0;
    Begin("silo", 1);
    FollowUntil("build_chicken");
}

TEST_F(LaterGuideTest, LeadsToWorkThatBringsCoinsWhenTheyAreMissing) {
    coins = 1;
    Begin("silo", 2);
    FollowUntilHolds([&] { return CanTouch("axe"); });
    FollowUntil("build_chicken");
}

TEST_F(LaterGuideTest, LetsIrmaComeAlsoIfTheLevelIsReachedBeforeTheFirstBoatReturns) {
    custom = "\"gustav_counter\": 1, ";
    Begin("pier_start", 4);
    FollowUntilHolds([&] { return Sees(LocalizeManager::Get("tutor.pier.5")); });
    Until("she sets out", [] { return GuidePlaces::IsVisitorComing("irma"); }, 10);
}

TEST_F(LaterGuideTest, LeadsToTheBoatOnlyWhenThePlayersHandRests) {
    Begin("pier_start", 3);
    auto& pier = *BoatPierBehaviour::Here();
    for (const auto& order : PierOrders::ByPlace())
        if (order && OrderUtils::IsCovered(MyFarm(), *order)) pier.Complete(order);
    FollowUntilHolds([] { return GuidePlaces::HasHeard(290); });
    ASSERT_TRUE(pier.IsInTheWay());
    for (int i = 0; i < 2; ++i) Drag({300, 300}, {1100, 400}, 0.3f);
    Wait(1);
    const Vec2 there = CameraPosition();
    const auto tapOnce = [&] {
        Tap(Vec2{640, 200});
        Wait(0.8f);
        PanelSystem::CloseAll(true);
    };
    for (int i = 0; i < 100 && !pier.IsReward(); ++i) tapOnce();
    ASSERT_TRUE(pier.IsReward()) << "the boat hasn't come back";
    for (int i = 0; i < 5; ++i) tapOnce();
    EXPECT_EQ(CameraPosition(), there);
    Until("the view at the pier", [&] { return (CameraPosition() - there).Length() > 1; }, 5);
}

struct Introduction {
    const char* needless;  // why the introduction isn't needed
    std::string counted;   // custom values that the server has counted
    std::string_view last;
    int level;
    std::string_view until;
    std::vector<std::string_view> words;
    friend void PrintTo(const Introduction& one, std::ostream* out) { *out << one.needless; }
};
class GuideIntroductionTest : public LaterGuideTest, public ::testing::WithParamInterface<Introduction> {};

TEST_P(GuideIntroductionTest, IsLeftOutWhenItIsNotNeeded) {
    const auto& [needless, counted, last, level, until, words] = GetParam();
    custom = counted;
    Begin(last, level);
    const std::string heard = HeardUntil(until);
    for (const std::string_view said : words) EXPECT_EQ(heard.find(LocalizeManager::Get(said)), heard.npos) << needless;
}

INSTANTIATE_TEST_SUITE_P(
    , GuideIntroductionTest,
    ::testing::Values(Introduction{"ThePlayerKnowsIrma",
                                   "\"irma_counter\": 1, \"gustav_counter\": 1, ",
                                   "pier_complete",
                                   4,
                                   "level_4",
                                   {"tutor.pier.5", "tutor.irma.1"}},
                      Introduction{"ThePierWasNeverServed", "", "pier_complete", 4, "level_4", {"tutor.pier.5", "tutor.irma.1"}},
                      Introduction{
                          "ThePlayerKnowsLucas", "\"lucas_counter\": 1, ", "sugar_start", 2, "lucas", {"tutor.lucas.1"}}),
    [](const auto& one) { return std::string(one.param.needless); });

TEST_F(LaterGuideTest, OffersToSkipAWaitForFree) {
    Begin("wheat", 2);
    EXPECT_TRUE(HeardUntil("mill").find(LocalizeManager::Get("tutor.mill.3")) != std::string::npos);
}
TEST_F(LaterGuideTest, DoesNotOfferToSkipAWaitForRubies) {
    Begin("wheat", 3);
    EXPECT_FALSE(HeardUntil("mill").find(LocalizeManager::Get("tutor.mill.3")) != std::string::npos);
}

TEST_F(LaterGuideTest, DoesNotExplainAPresentThatIsBeingUnwrapped) {
    Begin("silo", 2);
    FollowUntilHolds([this] { return CanTouch("PanelSlotProcess/ButtonSkip"); });
    Tap("PanelSlotProcess/ButtonSkip");
    Wait(0.6f);
    Tap("buildsite_3");
    EXPECT_EQ(HeardUntil("build_chicken").find(LocalizeManager::Get("tutor.chicken.1-1")), std::string::npos);
}

TEST_F(LaterGuideTest, OpensTheShopAtTheBuildingThatItMeans) {
    Begin("eat_chicken", 3);
    FollowUntilHolds([] { return DialogSystem::IsOpen("DialogShop"); });
    Wait(1);
    EXPECT_TRUE(CanTouch("field/BuyButton"));
}

TEST_F(LaterGuideTest, GoesOnWithoutABridge) {
    Begin("level_10", 10, "wooden_bridge_repair");
    FollowUntil("wooden_bridge_repair");
    EXPECT_EQ(Skipped(), std::vector<std::string>{"wooden_bridge_repair"});
}
TEST_F(LaterGuideTest, GoesOnWithoutAContest) {
    Begin("level_15", 15, "billboard");
    FollowUntil("rating");
    EXPECT_EQ(Skipped(), std::vector<std::string>{"rating"});
}

TEST_F(LaterGuideTest, LeadsToTheKeyInsteadOfTheSlowLockPick) {
    Begin("stone", 5);
    FollowUntilHolds([&] { return Sees("unlock"); });
    Tap("unlock");
    Wait(1);
    EXPECT_FALSE(ProjectUtils::GetAnyChestInProgress());
    FollowUntil("chest");
}

// The player waits for a lock-pick that is at work. Neither the key nor a second lock-pick is of use now.
TEST_F(LaterGuideTest, DoesNotLeadToAChestThatIsBeingOpened) {
    Begin("stone", 5);
    const std::string chest = NameOf(GuidePlaces::AnyChest()->View);
    Find(chest);
    Tap(chest);
    Tap("unlock");
    Until("the lock is being picked", ProjectUtils::GetAnyChestInProgress);
    std::erase(DataStoreManager::Instance().Data()->EndedTutorialSteps, 441);  // as if this had happened on another device
    FollowUntil("chest_unlock");
}

TEST_F(LaterGuideTest, KeepsTheToolsPanelAwayFromItsTarget) {
    Begin("level_5", 5);
    FollowUntilHolds([&] { return Sees("pickaxe"); });
    const auto* panel = PanelSystem::Get<PanelActions>();
    ASSERT_TRUE(panel && panel->ActiveBuilding());
    Wait(2);  // until the view has made room
    const BuildingView& stone = panel->ActiveBuilding()->View;
    const Vec2 top = Camera::Main()->ToScreen((stone.Host().WorldPosition() + stone.CenterTopObject).xy());
    EXPECT_GT(panel->Host().Rect->OnScreen().y, top.y) << "the panels at the upper edge push it down";
}

TEST_F(LaterGuideTest, LeadsToTheOrderThatThePlayerHasChosen) {
    Begin("pier_repair", 2);
    FollowUntilHolds([&] { return Sees("DialogBoatPier/ButtonComplete"); });
    for (const char* order : {"Order1", "Order2"}) {
        Tap(order);
        Wait(1);
        const auto* arrow = World::FindComponent<ArrowUIAlert>();
        ASSERT_TRUE(arrow && arrow->IsShown());
        EXPECT_EQ(arrow->Target()->Name, "ButtonComplete") << "the stock covers " << order;
    }
}

TEST_F(LaterGuideTest, StaysWithTheOrderThatThePlayerLooksAt) {
    Begin("irma", 2);
    const auto leadsTo = [](std::string_view kind) {
        const auto* arrow = ArrowAlert::Leading();
        return arrow && arrow->GetInParents<BuildingView>()->Kind() == kind;
    };
    for (int i = 0; i < 40 && !leadsTo("lucas"); ++i) CanTouch("TutorialAlfred/ButtonNext") ? void(FollowOnce()) : Wait(1);
    ASSERT_TRUE(leadsTo("lucas")) << "the player has the goods for Lucas as well as for the pier";
    Find("pier");
    Tap("pier");
    Wait(10);
    const auto* arrow = World::FindComponent<ArrowUIAlert>();
    ASSERT_TRUE(arrow && arrow->IsShown());
    EXPECT_EQ(arrow->Target()->Name, "ButtonComplete");
}

TEST_F(LaterGuideTest, LeadsToPlacingABuildingFromTheStorage) {
    Begin("irma", 5);
    FollowUntilHolds([&] { return CanTouch("ButtonShop"); });
    for (const char* button : {"ButtonShop", "TabDecors", "lantern/BuyButton"}) Tap(button);
    Wait(27);
    const auto* arrow = World::FindComponent<ArrowUIAlert>();
    ASSERT_TRUE(arrow && arrow->IsShown());
    EXPECT_EQ(arrow->Target()->Name, "ButtonOK");
}

TEST_F(LaterGuideTest, BringsTheDeliveryBoatAlsoIfTheMarketWasBuiltTooEarly) {
    xp = 400;
    Begin("friend_invitation", 5);
    for (const char* button : {"DialogNewLevel/ButtonTake", "ButtonShop", "market/BuyButton", "ButtonOK"}) Tap(button);
    FollowUntil("market_buy");
    EXPECT_EQ(Skipped(), std::vector<std::string>{"market_buy"});
    Find("delivery");
    Tap("delivery");
    Until("DialogBoatRentalBegin/ButtonTry", 5);
}

TEST_F(LaterGuideTest, OffersTheDeliveryBoatAlsoWithASlowConnection) {
    Begin("level_6", 6);
    FollowUntilHolds([&] { return Sees(LocalizeManager::Get("tutor.market.2")); });
    isCutOff = true;
    while (Sees("TutorialAlfred/Text")) FollowOnce();
    Wait(4);
    isCutOff = false;
    Until("DialogBoatRentalBegin/ButtonTry");
}

// From level 3 on it costs rubies to skip a wait.
TEST_F(LaterGuideTest, NeverLeadsToSpendingRubies) {
    Begin("wheat", 3);
    const auto rubies = Amount("ruby");
    FollowUntil("sugar_start");
    EXPECT_GE(Amount("ruby"), rubies);
}

TEST_F(LaterGuideTest, DoesNotMoveTheViewBackWhenThePlayerLooksElsewhere) {
    Begin("bush", 4);
    FollowUntilHolds([] {
        const ArrowAlert* arrow = ArrowAlert::Leading();
        return arrow && arrow->GetInParents<BuildingView>()->Kind() == "autoGrass";
    });
    Wait(2);
    BuildingUtils::GetBuildingByType("pier")->Behavior->ComeToMe();  // what a tap on the arrow at the screen's edge does
    Wait(2);
    const Vec2 sea = Camera::Main()->Host().WorldPosition().xy();
    Wait(4);
    EXPECT_EQ(Camera::Main()->Host().WorldPosition().xy(), sea) << "the view stays at the sea";
}

TEST_F(LaterGuideTest, KeepsTheArrowToThePierUntilItSpeaksOfThePier) {
    Begin("grass", 4);
    constexpr Vec2 kMeadow{640, 200};
    for (int i = 0; i < 12 && !Sees("indicator_pier"); ++i) Tap(kMeadow), Wait(0.8f);
    EXPECT_TRUE(Sees("indicator_pier")) << "a busy player still sees that the boat waits";
}

TEST_F(LaterGuideTest, ShowsWhatARepairNeedsAlsoIfItIsMissing) {
    bolts = 0;
    Begin("level_7", 7);
    FollowUntilHolds([&] { return DialogSystem::IsOpen("DialogRepair"); });
    Until("DialogRepair/bolt", 5);
    Tap("DialogRepair/ButtonClose");
    DialogSystem::ToQueue("DialogRating");
    Until("another window opens, as the repair may take days", [] { return DialogSystem::IsOpen("DialogRating"); }, 40);
}

INSTANTIATE_TEST_SUITE_P(, GuideChapterTest,
                         ::testing::Values(Chapter{"level_4", 4, "gifts"}, Chapter{"level_5", 5, "friend_invitation"},
                                           Chapter{"level_6", 6, "market_buy"}, Chapter{"level_7", 7, "radio_repair"},
                                           Chapter{"level_8", 8, "lighthouse_repair"},
                                           Chapter{"level_10", 10, "wooden_bridge_repair"}, Chapter{"level_15", 15, "rating"},
                                           Chapter{"level_34", 34, "catalyst"}, Chapter{"level_4", 4, "bush", "axe"},
                                           Chapter{"level_5", 5, "stone", "pickaxe"}, Chapter{"chest", 5, "tree", "saw"}),
                         [](const auto& chapter) { return std::string(chapter.param.until); });

TEST_F(LaterGuideTest, GreetsOnlyOnceInALevel) {
    custom = "\"gustav_counter\": 1, ";
    Begin("irma", 2);
    const auto speaks = [&] { return Sees("TutorialAlfred/Text") && TextOf("TutorialAlfred/Text").starts_with("So you are"); };
    FollowUntilHolds(speaks);
    for (int i = 0; i < 8 && speaks(); ++i) FollowOnce();
    ASSERT_FALSE(speaks());
    Wait(6);  // until the device has saved its data
    EXPECT_TRUE(CanTouch("field")) << "the view has left Irma's bay";
    Reopen();
    Until("farm");
    Wait(8);
    EXPECT_FALSE(speaks());
}
