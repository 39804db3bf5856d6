#include "FarmTest.h"
#include "engine/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/core/Global.h"
#include "game/map/AlertItem.h"
#include "game/map/BuildingMover.h"
#include "game/map/SelectorBuild.h"

namespace {

struct Movers : BuildingMover {
    std::string heard;
    void HoldBegins(Building& building) override { heard += "ring " + building.Type() + ";"; }
    void HoldEnds() override { heard += "end;"; }
    void Grab(Building& building) override { heard += "grab " + building.Type() + ";"; }
    bool Down(Vec2, Vec2) override { return false; }
    bool Move(Vec2, Vec2) override { return false; }
    void Click(Vec2, Vec2) override {}
    void Up() override { heard += "up;"; }
    void CancelMoveBuilding() override { heard += "cancel;"; }
};

struct TouchTest : FarmTest {
    TouchTest() {
        Add("main_house", 47, -18);  // its tap shows a text
        Add("barn", 53, -14);
        Open();
        TheGame().Mover = movers;
    }
    // Presses the building for `seconds`, or drags it by `moves` in that time.
    void Press(std::string_view kind, float seconds, Vec2 moves = {}) {
        const Vec2 point = play.PointOf(kind);
        movers.heard.clear();
        if (moves == Vec2{})
            play.Hold(point, seconds);
        else
            play.Drag(point, point + moves, seconds);
    }
    bool Opened() {
        Object* text = BuildingUtils::GetBuildingByType("main_house")->View.Host().Find("info_text");
        const bool opened = text && text->Active();
        if (opened) text->SetActive(false);
        return opened;
    }
    static void Finger(int number, Vec2 point, bool down) { Input::SendFinger(number, {point.x, 810 - point.y}, down); }
    static constexpr Vec2 kGrass{560, 560};
    Movers movers;
};

}  // namespace

TEST_F(TouchTest, ATapOpensAndADragDoesNot) {
    Press("main_house", 0.1f);
    EXPECT_TRUE(Opened());
    Press("main_house", 0.1f, {28, 0});
    EXPECT_TRUE(Opened()) << "such a small movement is still a tap";
    Press("main_house", 0.1f, {31, 0});
    EXPECT_FALSE(Opened());
    Global::Instance()->IsFriendFarm = true;
    Press("main_house", 0.1f);
    EXPECT_FALSE(Opened()) << "on a friend's farm";
}

TEST_F(TouchTest, AHoldBeginsToMoveWhatCanBeMoved) {
    Press("barn", 0.2f);
    EXPECT_EQ(movers.heard, "");
    Press("barn", 0.5f);
    EXPECT_EQ(movers.heard, "ring barn;end;") << "let go before the ring was full";
    Press("barn", 0.8f);
    EXPECT_EQ(movers.heard, "ring barn;end;grab barn;");
    Press("barn", 0.8f, {60, 0});
    EXPECT_EQ(movers.heard, "ring barn;end;") << "the finger moved away";
    BuildingUtils::GetBuildingByType("barn")->IsBlockMove = true;
    Press("barn", 0.8f);
    EXPECT_EQ(movers.heard, "");
}

TEST_F(TouchTest, ASecondFingerEndsAHold) {
    Global::Instance()->InpPlatform = Global::InputPlatform::Multitouch;
    const Vec2 barn = play.PointOf("barn"), at{barn.x, 810 - barn.y};
    movers.heard.clear();
    Input::SendFinger(0, at, true);
    play.Wait(0.45f);
    EXPECT_EQ(movers.heard, "ring barn;");
    Input::SendFinger(1, at + Vec2{80, 0}, true);
    play.Wait(0.6f);
    EXPECT_EQ(movers.heard, "ring barn;end;");
    Input::SendFinger(0, at, false);
    Input::SendFinger(1, at + Vec2{80, 0}, false);
    play.Frames(3);
}

TEST_F(TouchTest, SeveralFingersOpenNothing) {
    Global::Instance()->InpPlatform = Global::InputPlatform::Multitouch;
    const Vec2 house = play.PointOf("main_house");
    play.Pinch(house, 20, 24, 0.1f);
    EXPECT_FALSE(Opened());
    Finger(0, house, true);
    play.Frames(3);
    for (const bool down : {true, false}) {
        Finger(1, house + Vec2{10, 0}, down);
        play.Frames(3);
    }
    Finger(0, house, false);
    play.Frames(3);
    EXPECT_FALSE(Opened());
    bool& isRemoved = BuildingUtils::GetBuildingByType("main_house")->IsRemoveNow;
    for (const bool removed : {true, false}) {
        isRemoved = removed;
        play.Hold(house, 0.1f);
        EXPECT_EQ(Opened(), !removed) << "the next tap counts again";
    }
}

TEST_F(TouchTest, LiftingOneOfThreeFingersDoesNotZoom) {
    Global::Instance()->InpPlatform = Global::InputPlatform::Multitouch;
    const Vec2 fingers[] = {kGrass, kGrass + Vec2{200, 0}, kGrass + Vec2{250, 0}};
    for (const int lifted : {0, 1, 2}) {
        for (int i = 0; i < 3; ++i) Finger(i, fingers[i], true);
        play.Frames(3);
        const float zoom = Cam().Zoom();
        Finger(lifted, fingers[lifted], false);
        play.Frames(3);
        EXPECT_FLOAT_EQ(Cam().Zoom(), zoom) << lifted;
        for (int i = 0; i < 3; ++i) Finger(i, fingers[i], false);
        play.Frames(3);
    }
}

TEST_F(TouchTest, AMouseThatMovesRightAfterAPinchEndsIt) {
    Global::Instance()->InpPlatform = Global::InputPlatform::Multitouch;
    for (const bool down : {true, false}) {
        Finger(0, kGrass, down);
        Finger(1, kGrass + Vec2{100, 0}, down);
        play.Frames(1);
    }
    EXPECT_EQ(TheGame().TouchCount, 2);
    Global::Instance()->InpPlatform = Global::InputPlatform::Mouse;
    play.Frames(1);
    EXPECT_EQ(TheGame().TouchCount, 0);
}

TEST_F(TouchTest, AFingerOnAButtonOrWithAToolDoesNotZoom) {
    Global::Instance()->InpPlatform = Global::InputPlatform::Multitouch;
    const float zoom = Cam().Zoom();
    RectTransform::Make("button", &Canvas::Make("canvas").Host()).Host().Add<Image>();
    const Vec2 button{720, 405};
    for (const bool down : {true, false}) {
        Finger(0, kGrass, down);
        play.Frames(3);
        Finger(1, button, down);
        play.Frames(3);
    }
    EXPECT_FLOAT_EQ(Cam().Zoom(), zoom);
    TheGame().GameMode = GameMode::UseTool;
    play.Pinch(kGrass, 100, 200);
    EXPECT_FLOAT_EQ(Cam().Zoom(), zoom);
}

TEST_F(TouchTest, ATapThatClosesAWindowIsNotForTheBubbleBelowIt) {
    const Vec2 middle{720, 405};
    int taps = 0;
    AlertItem& bubble = AlertItem::Make(nullptr);
    bubble.Enable().SetOnClickHandler([&] { ++taps; });
    bubble.Host().SetWorldPosition({Cam().Eye().ToWorld(middle), -1});
    Object& window = RectTransform::Make("window", &Canvas::Make("canvas").Host()).Host();
    window.Add<Image>();
    Button& button = window.Add<Button>();
    button.OnClick.Listen(button, [&] { window.SetActive(false); });
    for (const bool touch : {false, true}) {
        Global::Instance()->InpPlatform = touch ? Global::InputPlatform::Multitouch : Global::InputPlatform::Mouse;
        Input::PretendTouch(touch);
        window.SetActive(true);
        play.Tap(middle);
        EXPECT_FALSE(window.Active());
        EXPECT_EQ(taps, 0) << (touch ? "with a finger" : "with the mouse");
        play.Wait(1);
        play.Tap(middle);
        EXPECT_EQ(std::exchange(taps, 0), 1) << "the next tap is for the bubble";
        play.Wait(1);
    }
    Input::PretendTouch(false);
}

TEST_F(TouchTest, AThumbThatSlipsDoesNotPullTheLandAwayFromUnderATool) {
    Global::Instance()->InpPlatform = Global::InputPlatform::Multitouch;
    const Vec2 at{kGrass.x, 810 - kGrass.y}, view = Cam().Host().WorldPosition().xy();
    Input::SendFinger(0, at, true);
    play.Frames(3);
    TheGame().GameMode = GameMode::UseTool;
    Input::SendFinger(0, at + Vec2{40, 0}, true, true);
    play.Frames(3);
    TheGame().GameMode = GameMode::Normal;
    play.Frames(3);
    EXPECT_EQ(Cam().Host().WorldPosition().xy(), view);
    Input::SendFinger(0, at, false);
    play.Frames(3);
}

TEST_F(TouchTest, FingersThatLeaveTogetherPutTheBuildingDown) {
    Global::Instance()->InpPlatform = Global::InputPlatform::Multitouch;
    TheGame().GameMode = GameMode::FastBuildingMove;
    movers.heard.clear();
    for (const bool down : {true, false}) {
        Finger(0, kGrass, down);
        Finger(1, kGrass + Vec2{100, 0}, down);
        play.Frames(3);
    }
    EXPECT_EQ(movers.heard, "up;");
}

TEST_F(TouchTest, ATapOnTheGroundEndsTheSelection) {
    struct Case {
        const char* why;
        float seconds;
        Vec2 moves;
        bool ends;
    };
    constexpr Case kCases[] = {{"a tap", 0.1f, {}, true},
                               {"a finger trembles", 0.15f, {25, 0}, true},
                               {"the finger drags the land", 0.15f, {40, 0}, false},
                               {"the finger rests", 0.5f, {}, false}};
    for (const bool touch : {false, true}) {
        Global::Instance()->InpPlatform = touch ? Global::InputPlatform::Multitouch : Global::InputPlatform::Mouse;
        Input::PretendTouch(touch);
        for (const Case& one : kCases) {
            TheGame().SelectorBuild->Host().SetActive(true);
            if (one.moves == Vec2{})
                play.Hold(kGrass, one.seconds);
            else
                play.Drag(kGrass, kGrass + one.moves, one.seconds);
            EXPECT_EQ(TheGame().SelectorBuild->Host().Active(), !one.ends) << one.why << (touch ? " (finger)" : " (mouse)");
        }
    }
    Input::PretendTouch(false);
}

TEST_F(TouchTest, LeavingAModePutsEverythingBack) {
    TheGame().GameMode = GameMode::BuildingMove;
    Press("main_house", 0.1f);
    EXPECT_FALSE(Opened()) << "now a tap picks buildings up";
    TheGame().SetGMNormal();
    EXPECT_EQ(movers.heard, "up;cancel;");
    EXPECT_EQ(TheGame().GameMode, GameMode::Normal);
}
