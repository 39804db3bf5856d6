#include "FarmContent.h"
#include "engine/Files.h"
#include "engine/Sound.h"
#include "engine/ui/Label.h"
#include "game/core/GameClock.h"
#include "game/core/GameFarm.h"
#include "game/map/ArrowAlert.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/MainCameraController.h"
#include "game/sea/SubmarinePierBehaviour.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/UiInfoText.h"
#include "played/SeaTest.h"
#include "rules/Timers.h"

namespace {

using enum ExpeditionUtils::Phase;

// A farm whose submarine is ready, with enough goods for all boxes except the first.
struct SubmarineTest : SeaTest {
    SubmarineTest() {
        content.SetConst("noadsOfferEnable", "false");  // an offer that opens by itself
        // Reminders may come at any hour.
        content.SetConst("notificationInterval1FromHour", "0");
        content.SetConst("notificationInterval1ToHour", "24");
    }
    void Open() {
        OpenServer(0, content.Path);
        EnterFarm();
    }
    static SubmarinePierBehaviour& Pier() { return *SubmarinePierBehaviour::Here(); }
    // Whether the sound that accompanies the view is heard.
    static bool IsHeard(std::string_view ambience) {
        return std::ranges::any_of(Game::Here()->CamController->Host().Components(), [ambience](const auto& component) {
            const auto* source = dynamic_cast<const AudioSource*>(component.get());
            return source && source->Clip == ambience && !source->IsMuted();
        });
    }
    // Whether the sailor sits in front of the guest house, as he does between two expeditions.
    static bool IsSailorHome() {
        return BuildingUtils::GetBuildingByType("guest_house")->View.Content().Need("guest").ActiveSelf();
    }

    FarmContent content{
        {.Level = 11,
         .Consums = {{"coins", 900},     {"ruby", 50},       {"submarine_box_ticket", 1}, {"wheat", 90},  {"apple", 90},
                     {"honey", 90},      {"apple_tart", 90}, {"apple_juice", 90},         {"corn", 90},   {"cherry", 90},
                     {"sugar", 90},      {"cream", 90},      {"cherry_juice", 90},        {"carrot", 90}, {"pear", 90},
                     {"bread", 90},      {"butter", 90},     {"strawberry_jam", 90},      {"soy", 90},    {"egg", 90},
                     {"corn_bread", 90}, {"cheese", 90},     {"wool_yarn", 90},           {"cotton", 90}, {"milk", 90},
                     {"cookies", 90},    {"yoghurt", 90},    {"cotton_cloth", 90}},
         .Custom = {{"barnCapacity", 9000}, {"siloCapacity", 9000}, {"barnLevel", 1}, {"siloLevel", 1}},
         .Builds = {{56, 3, "submarine_pier"}, {46, -12, "field"}, {46, -18, "guest_house"}}}};
};

TEST_F(SubmarineTest, DivesAndBringsCratesThatStayUntilTheyAreOpened) {
    Open();
    EXPECT_EQ(" Box Sign", SignsOn("ButtonSubmarine"));
    EXPECT_FALSE(Sees("ButtonBoatPier")) << "this farm has no pier";
    Tap("ButtonSubmarine");
    for (int i = 1; i <= 6; ++i) {
        Tap("Box" + std::to_string(i));
        Tap("ButtonFill");
        if (i == 1) Tap("ButtonTicket");  // the goods for the first box are missing
        UntilAnswered();
    }
    EXPECT_EQ(0, Amount("submarine_box_ticket"));
    Tap("DialogSubmarinePier/ButtonStart");
    UntilAnswered();
    ASSERT_EQ(InSearching, Pier().CurrentPhase());
    const auto plan = [] { return Files::Read(Files::Data("platform/notifications.txt")).value_or(""); };
    Wait(0.1f);
    EXPECT_NE(plan().find("submarine is drifting"), std::string::npos) << "a reminder is planned, in case the player leaves now";
    Wait(1);
    EXPECT_TRUE(CanTouch("submarine_pier")) << "the player sees it dive";
    EXPECT_EQ(" Countdown", SignsOn("ButtonSubmarine"));
    EXPECT_FALSE(IsSailorHome());
    Tap("ButtonSubmarine");
    EXPECT_FALSE(Sees("ButtonComeback"));
    const auto lines = [] {
        std::vector<Label*> labels;  // each line has a time and a text
        DialogSystem::Get("DialogSubmarinePierExpedition")->Need("Log").CollectInChildren(labels);
        return labels.size() / 2;
    };
    Wait(1);
    EXPECT_TRUE(IsHeard("ambient_submarine") && !IsHeard("ambient_ocean"));
    const auto before = lines();
    const std::int64_t out = Player().Expedition->Timer->Duration;
    PassTime(out / 4);
    EXPECT_GE(lines(), before + 3) << "new lines appear during the expedition";  // the first of four may have come before
    PassTime(out - out / 4);

    Tap("ButtonComeback");
    UntilAnswered();
    const auto left = [] { return ProjectUtils::Remaining(*Player().Expedition->Timer, GameClock::Now()); };
    const auto wayHome = left();
    Until("the reminder", [&] { return plan().find("submarine is back") != std::string::npos; });
    const auto planned = plan();
    Tap("ButtonAxelerate");
    EXPECT_EQ(50, Amount("ruby")) << "rubies are spent only after a second tap";
    isCutOff = true;
    Tap("ButtonAxelerateConfirm");
    DialogSystem::CloseAll(true);
    Wait(0.1f);
    EXPECT_TRUE(IsHeard("ambient_ocean") && !IsHeard("ambient_submarine"));
    Tap("ButtonSubmarine");
    Wait(1);
    EXPECT_FALSE(Sees("ButtonAds")) << "until the server has answered, the advert would be watched for nothing";
    isCutOff = false;
    UntilAnswered();
    EXPECT_EQ(48, Amount("ruby"));
    EXPECT_NEAR(double(wayHome) / 2, double(left()), 3);
    Until("an earlier reminder", [&] { return plan() != planned; });
    Wait(5);
    Tap("ButtonAds");
    Until("the end of the advert", [&] { return left() < wayHome / 3; });
    PassTime(left());
    Wait(2);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogSubmarinePierExpedition")) << "the submarine has returned";

    EXPECT_EQ(" Badge", SignsOn("ButtonSubmarine"));
    Tap("ButtonSubmarine");
    Until("the submarine in sight", [this] { return CanTouch("submarine_pier"); });
    EXPECT_EQ(InHome, Pier().CurrentPhase()) << "it has to be tapped before it is unloaded";
    const Vec2 pier = PointOf("submarine_pier");
    isCutOff = true;  // so that the answer comes after both taps
    Tap(pier), Wait(0.15f), Tap(pier);
    isCutOff = false;
    UntilAnswered();
    EXPECT_FALSE(DialogSystem::IsOpen("DialogSubmarinePier"));
    const auto crates = BuildingUtils::GetBuildingsByType("box_chest").size();
    EXPECT_GT(crates, 0u);
    EXPECT_EQ(StayHome, Pier().CurrentPhase());
    EXPECT_TRUE(IsSailorHome()) << "the sailor is back";
    const auto speaks = [] { return GameUI::Here()->UiInfoText->Host().Active(); };
    EXPECT_FALSE(speaks()) << "the message comes after the flying coins";
    DialogSystem::ToQueue("DialogLuckyCoin", [](Dialog& coin) { coin.Open(); });  // this window may open at the same time
    Until("the message about the crates", [&] {
        if (DialogSystem::IsOpen("DialogLuckyCoin")) DialogSystem::Close("DialogLuckyCoin", {}, true);  // it may come first
        return speaks();
    });
    Wait(1);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogLuckyCoin")) << "not while the message is shown";
    EXPECT_TRUE(
        BuildingUtils::GetBuildingById(ExpeditionUtils::FirstAshore(MyFarm())->Id)->View.Host().GetInChildren<ArrowAlert>());
    Reopen();
    Until("farm");
    ASSERT_EQ(crates, BuildingUtils::GetBuildingsByType("box_chest").size());

    // Each tap takes some of what a crate holds.
    Pier().CenterCamOnMe(BuildingBehaviour::Zoom::Own);
    Until("the crates in sight", [this] { return CanTouch("box_chest"); });
    for (int taps = 0; taps < 60 && !BuildingUtils::GetBuildingsByType("box_chest").empty(); ++taps) {
        Tap("box_chest");
        Wait(3);
    }
    EXPECT_TRUE(BuildingUtils::GetBuildingsByType("box_chest").empty());
}

TEST_F(SubmarineTest, TheMessageAboutItsCratesDoesNotMoveTheViewBack) {
    Open();
    const auto boxes = Player().Expedition->Boxes;
    for (std::size_t i = 1; i < boxes.size(); ++i) Pier().FillBox(boxes[i].Order), UntilAnswered();
    const auto passTrip = [this] { PassTime(ProjectUtils::Remaining(*Player().Expedition->Timer, GameClock::Now()) + 2); };
    Pier().StartExpedition();
    UntilAnswered();
    passTrip();
    Pier().ComebackExpedition();
    UntilAnswered();
    passTrip();
    DialogSystem::CloseAll(true);
    Pier().CenterCamOnMe(BuildingBehaviour::Zoom::Own);
    Pier().Activate();
    UntilAnswered();
    ASSERT_TRUE(ExpeditionUtils::FirstAshore(MyFarm()));
    Drag({500, 500}, {900, 300}, 0.3f);
    Wait(0.5f);
    const Vec2 there = CameraPosition();
    Until("the message about the crates", [] { return GameUI::Here()->UiInfoText->Host().Active(); });
    Wait(1);
    EXPECT_LT((CameraPosition() - there).Length(), 0.1f);
}

TEST_F(SubmarineTest, AsksBeforeItTakesTheLastSeeds) {
    content.Write("boxDatas",
                  R"([{"order": 0, "level": 11, "time": 80, "prices": [{"type": "wheat", "min": 90, "max": 90, "prob": 1}]}])");
    Open();
    Tap("ButtonSubmarine");
    Tap("Box1");
    Tap("ButtonFill");
    Until("the question", [] { return DialogSystem::IsOpen("DialogWarning"); });
    EXPECT_EQ(90, Amount("wheat"));
    Wait(0.5f);
    Tap("DialogWarning/ButtonOK");
    UntilAnswered();
    EXPECT_EQ(0, Amount("wheat"));
}

TEST_F(SubmarineTest, ItsWindowStaysOpenWhileItCannotLeave) {
    Open();
    Tap("ButtonSubmarine");
    const auto fill = [this](const char* box) { Tap(box), Tap("ButtonFill"); };
    const auto dive = [this] { Tap("DialogSubmarinePier/ButtonStart"), Tap("ButtonYes"), Wait(1); };
    fill("Box2");
    UntilAnswered();
    isCutOff = true;
    fill("Box3");
    fill("Box4");
    dive();
    EXPECT_TRUE(DialogSystem::IsOpen("DialogSubmarinePier")) << "the server hasn't confirmed the last boxes yet";
    isCutOff = false;
    UntilAnswered();
    for (const int box : {1, 2, 3}) EXPECT_TRUE(Player().Expedition->Boxes[std::size_t(box)].Filled) << box;
    isCutOff = true;
    dive();
    Tap("ButtonSubmarine");
    Wait(1);
    EXPECT_TRUE(DialogSystem::IsOpen("DialogSubmarinePier")) << "the server hasn't confirmed the start yet";
    Tap("DialogSubmarinePier/ButtonStart");
    isCutOff = false;
    UntilAnswered();
    Wait(1);
    EXPECT_EQ(InSearching, Pier().CurrentPhase());
    EXPECT_FALSE(DialogSystem::IsOpen("DialogSubmarinePier"));
    EXPECT_FALSE(DialogSystem::IsOpen("DialogConfirm")) << "it has started already";
}

}  // namespace
