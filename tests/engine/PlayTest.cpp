#include <gtest/gtest.h>
#include <unistd.h>

#include <csignal>

#include "engine/Play.h"

#include "TempFolder.h"
#include "base/Clock.h"
#include "engine/App.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Input.h"
#include "engine/Moments.h"
#include "engine/Time.h"
#include "engine/Touchables.h"
#include "engine/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"

namespace {
// The program without a window, on a clock that runs as fast as the test.
struct PlayTest : testing::Test, Owner {
    PlayTest() {
        StepClock(true);
        App::Open({.Offscreen = true});
    }
    ~PlayTest() override {
        World::Clear();
        App::Close();
        Moments::Clear();
        StepClock(false);
    }
    // Logs which presses and releases each frame sees.
    void Watch() {
        App::FrameBegins.Listen(*this, [this] {
            for (const Pointer& pointer : Input::Pointers()) {
                if (pointer.Pressed && pointer.Released) log += "both in one frame: ";
                if (pointer.Pressed) log += "press " + Place(pointer);
                if (pointer.Released) log += "release " + Place(pointer);
            }
        });
    }
    static std::string Place(const Pointer& pointer) {
        return std::to_string(pointer.Id) + " at " + std::to_string(int(pointer.Position.x)) + " " +
               std::to_string(int(pointer.Position.y)) + "\n";
    }
    Play play;
    std::string log;
};
}  // namespace

TEST_F(PlayTest, TapsLikeAMouseAndCountsFromTheTop) {
    Watch();
    play.Do("tap 100 9");
    EXPECT_EQ(log, "press -1 at 100 800\nrelease -1 at 100 800\n");
}

TEST_F(PlayTest, TapsLikeAFingerWhereThereIsTouch) {
    Watch();
    Input::PretendTouch(true);
    play.Tap(Vec2{720, 404});
    play.Tap(Vec2{720, 404});
    EXPECT_EQ(log, "press 0 at 720 405\nrelease 0 at 720 405\npress 0 at 720 405\nrelease 0 at 720 405\n");
}

TEST_F(PlayTest, LaysOutAlsoInFramesThatAreNotDrawn) {
    Object& row = RectTransform::Make("row", &Canvas::Make("canvas").Host()).Host();
    row.Add<HorizontalLayout>();
    row.Rect->SetWidth(900);
    const RectTransform &first = RectTransform::Make("first", &row), &second = RectTransform::Make("second", &row);
    auto& wish = first.Host().Add<LayoutElement>();
    for (int i = 1; i <= 20; ++i) {  // so quickly that not every frame is drawn
        wish.Preferred.x = float(i) * 10;
        MarkLayout(first.Host());
        play.Frames(1);
        EXPECT_EQ(second.OnScreen().x, first.OnScreen().x + float(i) * 10);
    }
}

TEST_F(PlayTest, LosesNoPressThatIsShorterThanAFrame) {
    Watch();
    for (int i = 0; i < 2; ++i) {
        Input::SendButton({5, 5}, true);
        Input::SendButton({5, 5}, false);
        Input::SendMouse({50, 50});
    }
    play.Frames(8);
    EXPECT_EQ(log, "press -1 at 5 5\nrelease -1 at 5 5\npress -1 at 5 5\nrelease -1 at 5 5\n");
    log.clear();
    for (int i = 0; i < 2; ++i)
        for (const bool down : {true, false}) Input::SendFinger(0, {720, 405}, down);
    play.Frames(8);
    EXPECT_EQ(log, "press 0 at 720 405\nrelease 0 at 720 405\npress 0 at 720 405\nrelease 0 at 720 405\n");
}

TEST_F(PlayTest, FindsThingsByNameOnceTheyCanBeTouched) {
    Watch();
    Touchables::Provide(*this, [](std::vector<Touchable>& found) {
        found.push_back(
            {.Name = "DialogShop/ButtonBuy", .Text = "Buy now", .Point = {200, 100}, .Reachable = Time::UnscaledNow() > 1.5});
        found.push_back({.Name = "DialogSale/ButtonBuy", .Text = "No", .Point = {300, 100}, .Reachable = false});
    });
    play.Do("tap Buy now");
    EXPECT_EQ(log, "press -1 at 200 100\nrelease -1 at 200 100\n");
    play.Patience = 0.1;
    EXPECT_EQ(play.TextOf("DialogSale/ButtonBuy"), "No");
    struct Case {
        const char *line, *says;
    } cases[] = {
        {"tap DialogSale/ButtonBuy", "'DialogSale/ButtonBuy' is on the screen but cannot be touched"},
        {"tap ButtonSell", "nothing on the screen is called 'ButtonSell'"},
        {"drag ButtonBuy", "usage: drag FROM TO [SECONDS], each a name or X Y"},
        {"wait long", "usage: wait SECONDS"},
        {"until ButtonSell 0.1", "timeout of 0.1 s while waiting for 'ButtonSell'"},
        {"key Hyper", "no key is called 'Hyper'"},
        {"jump",
         "there is no action 'jump', only tap, hold, drag, press, move, release, wheel, key, type, wait, until, close, find, "
         "open, shot, "
         "frames, list"},
    };
    for (auto& one : cases) {
        try {
            play.Do(one.line);
            ADD_FAILURE() << one.line;
        } catch (const PlayError& error) {
            EXPECT_STREQ(error.what(), one.says);
        }
    }
}

TEST_F(PlayTest, DoesNotWaitForInputOnceTheProgramEnds) {
    int line[2];  // a pipe to which nobody writes
    ASSERT_EQ(pipe(line), 0);
    const int before = dup(STDIN_FILENO);
    dup2(line[0], STDIN_FILENO);
    std::raise(SIGTERM);
    play.DoAll("-");
    dup2(before, STDIN_FILENO);
    for (int end : {before, line[0], line[1]}) close(end);
}

TEST_F(PlayTest, NamesTheLineOfAMistake) {
    TempFolder folder;
    Files::Write(folder.Path + "/play", "# a comment\n\nwait 0.1\ntap 5\n");
    play.Patience = 0;
    try {
        play.DoAll(folder.Path + "/play");
        FAIL();
    } catch (const PlayError& error) {
        EXPECT_STREQ(error.what(), "line 4: nothing on the screen is called '5'");
    }
}

TEST_F(PlayTest, TimePassesByFramesOnly) {
    double before = ClockSeconds(), game = Time::Now();
    int frames = Time::FrameCount();
    play.Wait(60);
    EXPECT_EQ(Time::FrameCount() - frames, 3000);
    EXPECT_NEAR(ClockSeconds() - before, 60, 0.001);
    EXPECT_NEAR(Time::Now() - game, 60, 0.01);
}

TEST_F(PlayTest, AThrowingStepCostsNoFrame) {
    struct Thrower : Component {
        void Update() override { throw std::runtime_error("on purpose"); }
        void OnDestroy() override {}
    };
    struct Counter : Component {
        int count = 0;
        void Update() override { ++count; }
    };
    App::FrameBegins.Listen(*this, [] { throw std::runtime_error("on purpose"); });
    Object::Make("thrower").Add<Thrower>();
    Counter& counter = Object::Make("counter").Add<Counter>();
    play.Frames(5);
    EXPECT_EQ(counter.count, 5);
}

TEST_F(PlayTest, QuittingAsksFirstAndTellsOnce) {
    bool allow = false;
    int told = 0;
    App::WantsToQuit.Listen(*this, [&](bool& allowed) { allowed = allow; });
    App::Quitting.Listen(*this, [&] { ++told; });
    App::Quit();
    EXPECT_TRUE(App::Step());
    allow = true;
    App::Quit();
    EXPECT_FALSE(App::Step());
    EXPECT_FALSE(App::Step());
    EXPECT_EQ(told, 1);
}

TEST(App, AWideScreenGetsAPictureOf1440) {
    struct Case {
        int width, height, pictureWidth, pictureHeight;
    } cases[] = {{2560, 1600, 1440, 900}, {1440, 3040, 1440, 3040}, {1080, 2400, 1080, 2400}};
    for (auto& one : cases) {
        App::Open({.Offscreen = true, .Width = one.width, .Height = one.height});
        EXPECT_EQ(App::Width(), one.pictureWidth);
        EXPECT_EQ(App::Height(), one.pictureHeight);
        App::Close();
    }
}

TEST(Moments, ANewLoginForgetsThatTheOldFarmWasReached) {
    for (const char* name : {"logo", "loading", "farm", "loading"}) Moments::Reached(name);
    EXPECT_TRUE(Moments::WasReached("logo"));
    EXPECT_TRUE(Moments::WasReached("loading"));
    EXPECT_FALSE(Moments::WasReached("farm"));
    Moments::Clear();
}

TEST(Device, OpensOnlyWebPagesAndMails) {
    struct Case {
        const char* address;
        bool opens;
    } cases[] = {{"https://example.org/a?b=c", true},
                 {"mailto:help@example.org?subject=Farm%20(x)", true},
                 {"file:///etc/passwd", false},
                 {"/bin/sh", false},
                 {"https://example.org/ --new", false},
                 {"javascript:alert(1)", false},
                 {"", false}};
    for (auto& one : cases) EXPECT_EQ(Device::OpenAddress(one.address), one.opens) << one.address;
}
