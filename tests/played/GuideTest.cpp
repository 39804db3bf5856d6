#include "FarmContent.h"
#include "PlayedTest.h"
#include "base/Lookup.h"
#include "engine/Files.h"
#include "engine/Options.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/Global.h"
#include "game/core/events/MapEvents.h"
#include "game/guide/ArrowUIAlert.h"
#include "game/map/ArrowAlert.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/GoToRules.h"
#include "game/ui/DialogSystem.h"
#include "rules/GuideSteps.h"

namespace {

// A newcomer who reads nothing but arrows and phrases: he goes on in the window that speaks to him, and touches what an arrow
// points at.
class GuideTest : public PlayedTest {
 protected:
    GuideTest() { Options::Current().Guide = true; }
    ~GuideTest() override { Options::Current().Guide = false; }

    bool IsDone(std::string_view step) { return Contains(Player().Oneoff, step); }

    // Follows until the step is behind him. Fails when nothing tells him what to do for longer than a minute.
    void FollowUntil(std::string_view step) {
        double lost = 0;
        while (!IsDone(step)) {
            const bool did = FollowOnce();
            ASSERT_LT(_again, 12) << "the same arrow again and again: " << _last;
            lost = did ? 0 : lost + 0.5;
            if (lost == 30) Log("nothing");
            ASSERT_LT(lost, 90) << "nothing shows him what to do; behind him are " << ::testing::PrintToString(Player().Oneoff);
        }
    }

    bool FollowOnce() {
        for (const char* button :
             {"TutorialAlfred/ButtonNext", "TutorialAnimations/ButtonNext", "DialogNPC/ButtonNext", "Take", "Yes"})
            if (CanTouch(button)) {
                Log(button + (" " + TextOf(button)));
                _holds = Sees("TutorialAnimations/Caption") && TextOf("TutorialAnimations/Caption").starts_with("Hold");
                Tap(button);
                Wait(0.4f);
                return true;
            }
        const auto* arrow = World::FindComponent<ArrowUIAlert>();
        if (arrow && arrow->IsShown()) {
            Log("screen arrow to " + arrow->Target()->Name);
            const Vec2 tip = arrow->Tip();
            Tap(Vec2{tip.x, float(Screen::Height()) - tip.y});
            Wait(0.6f);
            return true;
        }
        const auto* mark = ArrowAlert::Leading();
        if (mark && mark->Host().Active()) {
            const auto* building = mark->GetInParents<BuildingView>();
            const std::string name = building->Kind() + "#" + std::to_string(building->Id());
            const std::string atEdge = "indicator_" + building->Kind();
            const std::string& seen = CanTouch(name) ? name : atEdge;
            if (CanTouch(seen)) {
                Log("map arrow to " + seen);
                std::exchange(_holds, false) ? Carry(seen) : Tap(seen);
                Wait(0.6f);
                return true;
            }
        }
        Wait(0.5f);
        return false;
    }
    // As the hint has shown him.
    void Carry(const std::string& thing) {
        const Vec2 at = PointOf(thing);
        Press(at);
        Wait(1.5f);
        MoveTo(at + Vec2{120, 60});
        Release();
    }
    // With GUIDE_SHOTS=folder he keeps a picture of each thing that he was shown, before he does it.
    void Log(const std::string& what) {
        _again = what == _last ? _again + 1 : 0;
        _last = what;
        const char* folder = std::getenv("GUIDE_SHOTS");
        if (!folder) return;
        Shot(folder + ("/" + std::to_string(++_shots)) + ".png");
        std::printf("%3d  level %d  %5.1f  %s\n", _shots, int(Player().Level), Time::Now(), what.c_str());
    }

    bool _holds = false;
    int _shots = 0, _again = 0;
    std::string _last;
};

}  // namespace

TEST_F(GuideTest, LeadsANewcomerByArrowsAndPhrasesAlone) {
    EnterFarm();
    FollowUntil("irma");
    const auto last = std::find(std::begin(kGuideSteps), std::end(kGuideSteps), "irma");
    EXPECT_EQ(Player().Oneoff, std::vector<std::string>(std::begin(kGuideSteps), last + 1));
}

TEST_F(GuideTest, GoesOnWhereTheGameWasLeft) {
    EnterFarm();
    for (std::string_view step : {"harvest", "seed", "barn", "build_chicken", "buy_chicken", "fields"}) {
        FollowUntil(step);
        for (int i = 0; i < 3; ++i) FollowOnce();  // into the next one
        Wait(6);                                   // what the device remembers is written
        Reopen();
        Until("farm");
    }
    FollowUntil("wheat");
}

TEST_F(GuideTest, AsksForNothingThatIsDone) {
    EnterFarm();
    Until("TutorialAlfred/ButtonNext");
    Tap("TutorialAlfred/ButtonNext");
    EXPECT_EQ(TextOf("TutorialAlfred/Text").substr(0, 12), "Good morning") << "the first tap only ends the typing";
    for (int i = 0; i < 40 && !Sees("field"); ++i) FollowOnce();
    while (!ArrowAlert::Leading()) FollowOnce();
    for (const char* site : {"barn_repair", "silo_repair"}) {
        Tap(site);
        Tap("brush");
        Wait(3);
    }
    Tap("field");
    Drag("sickle", "field");  // a stroke that does not reach all of them
    Wait(2);
    EXPECT_TRUE(ArrowAlert::Leading()) << "the next field";
    FollowUntil("seed");
    Until("both steps are skipped", [&] { return IsDone("silo"); }, 10);
}

TEST_F(GuideTest, LeavesAVisitorAlone) {
    EnterFarm();
    constexpr std::int64_t kNeighbour = 1001;
    Global::Instance()->Game->GotoFriend(kNeighbour);
    Until("the neighbour's farm", [&] { return Global::Instance()->IsFriendFarm && Sees("ButtonHome"); });
    Wait(3);
    EXPECT_FALSE(Sees("TutorialAlfred"));
    EXPECT_FALSE(ArrowAlert::Leading());
    Log("a visit");
    Tap("ButtonHome");
    Until("the own farm", [&] { return !Global::Instance()->IsFriendFarm && CanTouch("TutorialAlfred/ButtonNext"); });
}

TEST_F(GuideTest, ATalkOutlastsAVisit) {
    EnterFarm();
    EventManager::TriggerEvent(E_RegionBuy{});
    Global::Instance()->Game->GotoFriend(1001);
    Until("the neighbour's farm", [&] { return Global::Instance()->IsFriendFarm && Sees("ButtonHome"); });
    Wait(5);
    EXPECT_FALSE(Sees("DialogNPC/Text"));
    Tap("ButtonHome");
    Until("the own farm", [&] { return !Global::Instance()->IsFriendFarm; });
    const auto talks = [&] { return Sees("DialogNPC/Text"); };
    for (int i = 0; i < 60 && !talks(); ++i) {
        for (const char* button : {"TutorialAlfred/ButtonNext", "TutorialAnimations/ButtonNext"})
            if (CanTouch(button)) Tap(button);
        Wait(0.5f);
    }
    ASSERT_TRUE(talks());
    Tap("DialogNPC/ButtonSkip");
    EventManager::TriggerEvent(E_RegionBuy{});
    Wait(1);
    EXPECT_EQ(DataStoreManager::Instance().Data()->WatchedNPCDialogs, (std::vector<std::string>{"new_land", "new_land_2"}));
}

// With a farm that has come so far.
class LaterGuideTest : public GuideTest {
 protected:
    void Begin(std::string_view behind, int level) {
        std::string farm = *Files::Read(Files::Content("config/newPlayer.json")), steps;
        const auto set = [&farm](const std::string& from, const std::string& to) {
            const std::size_t at = farm.find(from);
            ASSERT_NE(at, farm.npos) << from;
            farm.replace(at, from.size(), to);
        };
        for (std::string_view step : kGuideSteps) {
            steps += (steps.empty() ? "\"" : ", \"") + std::string(step) + "\"";
            if (step == behind) break;
        }
        set("\"level\": 1", "\"level\": " + std::to_string(level));
        set("\"coins\": 250", "\"coins\": 50000, \"wheat\": 20, \"egg\": 10, \"paint\": 9, \"bolt\": 9, \"brick\": 9");
        set("\"nail\": 2, \"plank\": 2", "\"nail\": 9, \"plank\": 9");
        set("\"oneoff\": []", "\"oneoff\": [" + steps + "]");
        for (const std::string kind : {"barn", "silo", "pier"}) set("\"type\": \"" + kind + "_repair", "\"type\": \"" + kind);
        _content = std::make_unique<FarmContent>(farm);
        OpenServer(0, _content->Path);
        EnterFarm();
    }

 private:
    std::unique_ptr<FarmContent> _content;
};

struct Chapter {
    std::string_view last;  // step that is behind the player
    int level;
    std::string_view until;
};
class GuideChapterTest : public LaterGuideTest, public ::testing::WithParamInterface<Chapter> {};

TEST_P(GuideChapterTest, IsFollowedToItsEnd) {
    Begin(GetParam().last, GetParam().level);
    FollowUntil(GetParam().until);
}

TEST_F(LaterGuideTest, ComesBackToTheWindowOfWhichHeSpeaks) {
    Begin("level_15", 15);
    const auto speaks = [&] { return Sees("TutorialAlfred/ButtonNext") && DialogSystem::IsOpen("DialogDailyRating"); };
    for (int i = 0; i < 40 && !speaks(); ++i) FollowOnce();
    ASSERT_TRUE(speaks());
    Wait(6);  // what the device remembers is written
    Reopen();
    Until("farm");
    for (int i = 0; i < 40 && !speaks(); ++i) FollowOnce();
    EXPECT_TRUE(speaks());
}

TEST_F(LaterGuideTest, HasTheKeyUsedInsteadOfHoursOfPicking) {
    Begin("stone", 5);
    for (int i = 0; i < 40 && !Sees("unlock"); ++i) FollowOnce();
    Tap("unlock");
    Wait(1);
    EXPECT_FALSE(ProjectUtils::GetAnyChestInProgress());
    FollowUntil("chest");
}

INSTANTIATE_TEST_SUITE_P(, GuideChapterTest,
                         ::testing::Values(Chapter{"level_4", 4, "gifts"}, Chapter{"level_5", 5, "friend_invitation"},
                                           Chapter{"level_6", 6, "market_buy"}, Chapter{"level_7", 7, "radio_repair"},
                                           Chapter{"level_8", 8, "lighthouse_repair"},
                                           Chapter{"level_10", 10, "wooden_bridge_repair"}, Chapter{"level_15", 15, "rating"},
                                           Chapter{"level_34", 34, "catalyst"}),
                         [](const auto& chapter) { return std::string(chapter.param.until); });
