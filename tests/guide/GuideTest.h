#pragma once

#include <functional>
#include <sstream>

#include "PlayedTest.h"
#include "base/Dice.h"
#include "base/Lookup.h"
#include "engine/Files.h"
#include "engine/Options.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "game/guide/ArrowUIAlert.h"
#include "game/map/ArrowAlert.h"
#include "game/map/BuildingView.h"
#include "platform/EventFile.h"
#include "rules/GuideSteps.h"

// A new player who follows only arrows and phrases: goes on in windows that say something, and touches what an arrow points at.
class GuideTest : public PlayedTest {
 protected:
    GuideTest() { Options::Current().Guide = true; }
    ~GuideTest() override { Options::Current().Guide = false; }

    // The steps that were reported to the analytics service as skipped.
    static std::vector<std::string> Skipped() {
        std::vector<std::string> steps;
        std::istringstream told(Files::Read(EventFileOf("analytics")).value_or(""));
        constexpr std::string_view kStep = "[Step = ";
        for (std::string line; std::getline(told, line);)
            if (const std::size_t at = line.find(kStep); at != line.npos && line.find("[Skipped = 1]") != line.npos)
                steps.push_back(line.substr(at + kStep.size(), line.find(']', at) - at - kStep.size()));
        return steps;
    }
    bool IsDone(std::string_view step) { return Contains(Player().Oneoff, step); }

    // Follows the guide until the step is done. Fails when it shows nothing to do for longer than 90 seconds.
    void FollowUntil(std::string_view step) {
        double lost = 0;
        for (int acts = 0; !IsDone(step); ++acts) {
            if (restless && lost == 0 && _dice.Between(1, 3) == 1) TapAnywhere();
            const bool did = FollowOnce();
            ASSERT_LT(acts, 1000) << "the guide leads in circles, at last with " << _last;
            ASSERT_LT(_again, 12) << "the same arrow again and again: " << _last;
            lost = did ? 0 : lost + 0.5;
            constexpr double kHasSeen = 20;  // long enough to have seen a window that opened by itself
            if (lost > (KnowsWindows() ? 3 : kHasSeen) && CanTouch("ButtonClose")) Tap("ButtonClose");
            if (lost == 30) Log("nothing");
            ASSERT_LT(lost, 90) << "nothing shows the player what to do in the step " << step;
        }
    }

    // Follows the guide until the step is done. Returns all that it has said.
    std::string HeardUntil(std::string_view step) {
        std::string heard;
        for (int acts = 0; acts < 300 && !IsDone(step); ++acts) {
            if (Sees("TutorialAlfred/Text")) heard += TextOf("TutorialAlfred/Text") + "\n";
            FollowOnce();
        }
        EXPECT_TRUE(IsDone(step));
        return heard;
    }

    void FollowUntilHolds(const std::function<bool()>& what) {
        for (int acts = 0; acts < 200 && !what(); ++acts) FollowOnce();
        if (!what()) throw PlayError("the guide has not led there; the last thing was " + _last);
    }

    void TapAnywhere() {
        Tap(Vec2{float(_dice.Share()) * float(Screen::Width()), float(_dice.Share()) * float(Screen::Height())});
        Wait(0.4f);
    }
    bool restless = false;  // taps random places in between

    // From this level on the player closes unexplained windows without being told.
    static bool KnowsWindows() { return Player().Level >= 9; }

    bool FollowOnce() {
        if (_folder) Wait(1.5f);  // until the camera has stopped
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
            const std::string name = NameOf(*building);
            const std::string atEdge = "indicator_" + building->Kind();
            // While the place is out of sight, there is an arrow to it at the screen's edge.
            const std::string& seen = CanTouch(atEdge) ? atEdge : name;
            if (CanTouch(seen)) {
                Log("map arrow to " + seen);
                const Vec2 tip = Camera::Main()->ToScreen(mark->Tip());
                _holds ? Carry(seen) : Tap(seen == atEdge ? PointOf(seen) : Vec2{tip.x, float(Screen::Height()) - tip.y});
                Wait(0.6f);
                return true;
            }
        }
        Wait(0.5f);
        return false;
    }
    static std::string NameOf(const BuildingView& building) { return building.Kind() + "#" + std::to_string(building.Id()); }
    // Holds and drags a building, as the hint has shown. Each further attempt goes in another direction, and farther, in case
    // there was no room.
    void Carry(const std::string& thing) {
        const Vec2 at = PointOf(thing);
        Press(at);
        Wait(1.5f);
        MoveTo(at + _way);
        Release();
        _way = Vec2{-_way.y * 2, _way.x / 2} * 1.2f;
    }
    // With GUIDE_SHOTS=folder it saves a picture of everything that the guide shows, before the player reacts.
    void Log(const std::string& what) {
        _again = what == _last ? _again + 1 : 0;
        _last = what;
        if (!_folder) return;
        Shot(_folder + ("/" + std::to_string(++_shots)) + ".png");
        std::printf("%3d  %5.1f  %s\n", _shots, Time::Now(), what.c_str());
    }

    const char* _folder = std::getenv("GUIDE_SHOTS");
    Dice _dice{std::uint64_t(std::getenv("GUIDE_SEED") ? std::atoi(std::getenv("GUIDE_SEED")) : 1)};
    bool _holds = false;
    Vec2 _way{120, 60};  // along the rows of the map's cells
    int _shots = 0, _again = 0;
    std::string _last;
};
