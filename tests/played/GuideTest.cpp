#include "PlayedTest.h"
#include "base/Lookup.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "game/guide/ArrowUIAlert.h"
#include "game/map/ArrowAlert.h"
#include "game/map/BuildingView.h"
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
            ASSERT_LT(lost, 90) << "nothing shows him what to do; behind him are " << ::testing::PrintToString(Player().Oneoff);
        }
    }

    bool FollowOnce() {
        for (const char* button : {"TutorialAlfred/ButtonNext", "TutorialAnimations/ButtonNext", "DialogNPC/ButtonNext",
                                   "DialogNewLevel/ButtonTake", "DialogDailyBonus/ButtonTake"})
            if (CanTouch(button)) {
                Log(button + (" " + TextOf(button)));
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
        const auto* mark = World::FindComponent<ArrowAlert>();
        if (mark && mark->Host().Active()) {
            const auto* building = mark->GetInParents<BuildingView>();
            const std::string name = building->Kind() + "#" + std::to_string(building->Id());
            Log("map arrow to " + name);
            Tap(CanTouch(name) ? name : "indicator_" + building->Kind());
            Wait(0.6f);
            return true;
        }
        Wait(0.5f);
        return false;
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

    int _shots = 0, _again = 0;
    std::string _last;
};

}  // namespace

TEST_F(GuideTest, LeadsANewcomerByArrowsAndPhrasesAlone) {
    EnterFarm();
    FollowUntil("autoCompleteProduction");
    const auto last = std::find(std::begin(kGuideSteps), std::end(kGuideSteps), "autoCompleteProduction");
    EXPECT_EQ(Player().Oneoff, std::vector<std::string>(std::begin(kGuideSteps), last + 1));
}
