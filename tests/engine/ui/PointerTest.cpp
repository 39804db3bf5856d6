#include "UiTest.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollRect.h"

namespace {
std::vector<std::string> heard;

struct Listener : Component, IPointerDown, IPointerUp, IPointerClick, IPointerEnter, IPointerExit {
    void Say(const char* what) { heard.push_back(Host().Name + " " + what); }
    void OnPointerDown(PointerEvent&) override { Say("down"); }
    void OnPointerUp(PointerEvent&) override { Say("up"); }
    void OnPointerClick(PointerEvent&) override { Say("click"); }
    void OnPointerEnter(PointerEvent&) override { Say("enter"); }
    void OnPointerExit(PointerEvent&) override { Say("exit"); }
};
struct Dragger : Component, IBeginDrag, IDrag, IEndDrag {
    void OnBeginDrag(PointerEvent&) override { heard.push_back(Host().Name + " begin"); }
    void OnDrag(PointerEvent&) override { heard.push_back(Host().Name + " drag"); }
    void OnEndDrag(PointerEvent&) override { heard.push_back(Host().Name + " end"); }
};

class PointerTest : public UiTest {
 protected:
    PointerTest() {
        heard.clear();
        constexpr TemplateClass kClasses[] = {{"Listener", AddClass<Listener>}, {"Dragger", AddClass<Dragger>}};
        Templates::AddClasses(kClasses);
    }
    std::string Heard() {
        std::string all;
        for (auto& one : std::exchange(heard, {})) all += (all.empty() ? "" : ", ") + one;
        return all;
    }
};

TEST_F(PointerTest, TheTopmostGetsTheEventAndPassesOnWhatItDoesNotHandle) {
    Build(
        "<Image name='Test' class='Listener' left='0' bottom='0' width='400' height='400'>"
        "<Image name='Deaf' left='0' bottom='0' width='200' height='200'/><Image name='Child' class='Listener' right='0' top='0' "
        "width='200' height='200'/></Image>");
    EventSystem::Press(0, {50, 50});
    EventSystem::Release(0, {50, 50});
    EXPECT_EQ(Heard(), "Test enter, Test down, Test up, Test click, Test exit");
    EventSystem::Press(0, {300, 300});
    EventSystem::Release(0, {300, 300});
    EXPECT_EQ(Heard(), "Child enter, Test enter, Child down, Child up, Child click, Child exit, Test exit");
    EventSystem::Press(0, {300, 300});
    EventSystem::Move(0, {50, 50});
    EventSystem::Release(0, {50, 50});  // the pressed element gets the release, but no click
    EXPECT_EQ(Heard(), "Child enter, Test enter, Child down, Child exit, Child up, Test exit");
    EventSystem::Press(0, {300, 300});
    EventSystem::Cancel(0);
    EXPECT_EQ(Heard(), "Child enter, Test enter, Child down, Child up, Child exit, Test exit");
}

TEST_F(PointerTest, WhatOpensUnderARestingMouseIsEnteredWhenItMoves) {
    EventSystem::Move(-1, {50, 50});
    Build("<Image name='Test' class='Listener' left='0' bottom='0' width='400' height='400'/>");
    EventSystem::Move(-1, {50, 50});
    EXPECT_EQ(Heard(), "");
    EXPECT_TRUE(EventSystem::IsOverInterface(-1));
    EventSystem::Move(-1, {51, 50});
    EXPECT_EQ(Heard(), "Test enter");
    EventSystem::Move(-1, {450, 450});
    EXPECT_EQ(Heard(), "Test exit");
}

TEST_F(PointerTest, AWindowThatHasOpenedUnderAFingerKeepsItsClickFromWhatLiesBehind) {
    Object& window = Build(
                         "<Object left='0' bottom='0' width='400' height='400'><Image name='Behind' class='Listener'/>"
                         "<Image name='Window' active='false'/></Object>")
                         .Need("Window");
    EventSystem::Press(0, {50, 50});
    window.SetActive(true);
    EventSystem::Release(0, {50, 50});
    EXPECT_EQ(Heard(), "Behind enter, Behind down, Behind exit, Behind up");
}

TEST_F(PointerTest, ADragTakesThePressFromWhatLiesInside) {
    Build(
        "<Image name='Test' class='Dragger' left='0' bottom='0' width='400' height='400'><Image name='Cell' "
        "class='Listener'/></Image>");
    EventSystem::Press(0, {100, 100});
    EventSystem::Move(0, {105, 100});  // too short to begin a drag
    Heard();
    EventSystem::Move(0, {120, 100});
    EXPECT_EQ(Heard(), "Test begin, Cell up, Test drag");
    EventSystem::Release(0, {120, 100});
    EXPECT_EQ(Heard(), "Test end, Cell exit");
}

TEST_F(PointerTest, MasksGroupsAndDisabledThingsLetThePointerThrough) {
    Object& made = Build(
        "<Object left='0' bottom='0' width='400' height='400'><Image name='Below'/>"
        "<Object class='Mask' left='0' bottom='0' width='100' height='100'><Image name='Masked' width='400' "
        "height='400'/></Object>"
        "<Object name='Group' class='CanvasGroup' left='200' bottom='0' width='100' height='100'><Image "
        "name='Grouped'/></Object></Object>");
    auto top = [](Vec2 at) {
        Object* object = EventSystem::TopAt(at);
        return object ? object->Name : "";
    };
    EXPECT_EQ(top({50, 50}), "Masked");
    EXPECT_EQ(top({150, 50}), "Below");
    EXPECT_EQ(top({250, 50}), "Grouped");
    made.Need<CanvasGroup>("Group").BlocksRaycasts = false;
    EXPECT_EQ(top({250, 50}), "Below");
    made.Need("Below").SetActive(false);
    EXPECT_EQ(top({250, 50}), "");
    Canvas& above = Canvas::Make("above", 7);
    RectTransform::Make("Cover", &above.Host()).Host().Add<EmptyGraphic>();
    above.Host().Need("Cover").Rect->Fill();
    EXPECT_EQ(top({50, 50}), "Cover");
    above.Host().Need("Cover").SetScale(0);
    EXPECT_EQ(top({50, 50}), "Masked") << "a panel that begins to open covers nothing yet";
}

TEST_F(PointerTest, AButtonIsDisabledWithItsGroup) {
    Object& made = Build("<Object class='CanvasGroup'><Image name='It' class='Button'/></Object>");
    int clicks = 0;
    made.Need<Button>("It").OnClick.Listen(made, [&] { ++clicks; });
    auto tap = [] { EventSystem::Press(-1, {100, 100}), EventSystem::Release(-1, {100, 100}); };
    tap();
    Frames(20);  // otherwise it would be a double tap
    made.Get<CanvasGroup>()->Interactable = false;
    tap();
    EXPECT_EQ(clicks, 1);
}

TEST_F(PointerTest, ADoubleTapIsMeantOnce) {
    const struct {
        const char* why;
        const char* attributes;
        void (*taken)(Object&);  // what the upper button does
        std::string clicks;      // u: the upper button, l: the lower one
    } kCases[] = {
        {"who taps on wants more", "", [](Object&) {}, "uuu"},
        {"an arrow scrolls with every tap", "repeats='true'", [](Object&) {}, "uuuuu"},
        {"the lower button is new there", "", [](Object& upper) { upper.SetActive(false); }, "ul"},
        {"a question has to be read", "repeats='true'", [](Object&) { EventSystem::AwaitPause(); }, "uu"},
    };
    const auto tap = [] { EventSystem::Press(0, {100, 100}), EventSystem::Release(0, {100, 100}); };
    for (const auto& one : kCases) {
        Object& made = Build("<Object><Image name='Lower' class='Button'/><Image name='Upper' class='Button' " +
                             std::string(one.attributes) + "/></Object>");
        std::string clicks;
        made.Need<Button>("Lower").OnClick.Listen(made, [&] { clicks += 'l'; });
        made.Need<Button>("Upper").OnClick.Listen(made, [&] { clicks += 'u', one.taken(made.Need("Upper")); });
        for (int i = 0; i < 4; ++i) tap(), Frames(10);  // five a second
        Frames(20);
        tap();
        EXPECT_EQ(clicks, one.clicks) << one.why;
        made.SetActive(false);
        EXPECT_TRUE(EventSystem::IsStray({100, 100})) << "the map is new there";
        Frames(20);
        EXPECT_FALSE(EventSystem::IsStray({100, 100}));
    }
}

// ---- lists ---------------------------------------------------------------------------------------

class ScrollTest : public PointerTest {
 protected:
    // A list that is 400 wide and has 10 cells of 100.
    ScrollRect& List(const std::string& cells = "<Image name='Cell' width='100' height='100'/>") {
        std::string all;
        for (int i = 0; i < 10; ++i) all += cells;
        return *Build(
                    "<Object class='EmptyGraphic ScrollRect' way='horizontal' left='0' bottom='0' width='400' "
                    "height='100'><Object name='Viewport' class='Mask'>"
                    "<Row name='Content' left='0' width='1' pivot='0 0.5' fit='width'>" +
                    all + "</Row></Object></Object>")
                    .Get<ScrollRect>();
    }
    static float Left(const ScrollRect& list) { return list.Content->OffsetMin().x; }
};

TEST_F(ScrollTest, AContentFollowsTheFingerAndSpringsBackFromBeyondItsEnd) {
    ScrollRect& list = List();
    EventSystem::Press(0, {300, 50});
    EventSystem::Move(0, {280, 50});
    EventSystem::Move(0, {180, 50});
    EXPECT_NEAR(Left(list), -100, 0.5f);
    EventSystem::Move(0, {380, 50});
    EXPECT_GT(Left(list), 5);  // past its start, but less than the finger
    EXPECT_LT(Left(list), 60);
    EventSystem::Release(0, {380, 50});
    Frames(60);
    EXPECT_NEAR(Left(list), 0, 0.5f);
    list.SetShare({1, 0});
    EXPECT_NEAR(Left(list), -600, 0.5f);
}

TEST_F(ScrollTest, AContentFollowsTheFingerThatCameLastAndThenTheOneThatIsLeft) {
    ScrollRect& list = List();
    const auto drag = [](int finger, float from, float to) {
        EventSystem::Move(finger, {from, 50});
        EventSystem::Move(finger, {to, 50});
    };
    EventSystem::Press(0, {390, 50});
    drag(0, 375, 275);
    EXPECT_NEAR(Left(list), -100, 0.5f);
    EventSystem::Press(1, {200, 50});
    drag(1, 185, 135);
    EXPECT_NEAR(Left(list), -150, 0.5f);
    drag(0, 274, 260);  // the earlier finger moves nothing as long as the later one is down
    EXPECT_NEAR(Left(list), -150, 0.5f);
    EventSystem::Release(0, {260, 50});
    drag(1, 134, 85);
    EXPECT_NEAR(Left(list), -200, 0.5f);
    EventSystem::Press(0, {390, 50});
    drag(0, 375, 355);
    EventSystem::Release(0, {355, 50});
    EXPECT_NEAR(Left(list), -220, 0.5f);
    drag(1, 84, 74);
    EXPECT_NEAR(Left(list), -230, 0.5f);
}

TEST_F(ScrollTest, AListThatWasHiddenDuringADragSpringsBackWhenItReturns) {
    ScrollRect& list = List();
    EventSystem::Press(0, {100, 50});
    EventSystem::Move(0, {120, 50});
    EventSystem::Move(0, {390, 50});
    EXPECT_GT(Left(list), 5);
    list.Host().SetActive(false);
    EventSystem::Release(0, {390, 50});
    list.Host().SetActive(true);
    Frames(60);
    EXPECT_NEAR(Left(list), 0, 0.5f);
}

TEST_F(ScrollTest, AFlungContentRunsOnAndStopsUnderAFinger) {
    ScrollRect& list = List();
    EventSystem::Press(0, {390, 50});
    for (int x = 380; x > 200; x -= 20) EventSystem::Move(0, {float(x), 50}), Frames(1);
    EventSystem::Release(0, {200, 50});
    float released = Left(list);
    Frames(10);
    float later = Left(list);
    EXPECT_LT(later, released - 50);
    EventSystem::Press(0, {200, 50});
    Frames(5);
    EXPECT_EQ(Left(list), later);
}

struct Greedy : Component, IBeginDrag, IDrag, IEndDrag {  // keeps drags that go up and passes the others to the list
    ScrollRect* list = nullptr;
    bool kept = false;
    void OnBeginDrag(PointerEvent& event) override {
        list = GetInParents<ScrollRect>();
        kept = std::abs(event.Position.y - event.PressPosition.y) > std::abs(event.Position.x - event.PressPosition.x);
        if (!kept) list->OnBeginDrag(event);
    }
    void OnDrag(PointerEvent& event) override {
        if (!kept) list->OnDrag(event);
    }
    void OnEndDrag(PointerEvent& event) override {
        if (!kept) list->OnEndDrag(event);
    }
};

TEST_F(ScrollTest, ACellMayPassItsDragToTheList) {
    constexpr TemplateClass kClasses[] = {{"Greedy", AddClass<Greedy>}};
    Templates::AddClasses(kClasses);
    ScrollRect& list = List("<Image class='Greedy' width='100' height='100'/>");
    EventSystem::Press(0, {300, 20});
    EventSystem::Move(0, {300, 60});
    EventSystem::Move(0, {200, 90});
    EventSystem::Release(0, {200, 90});
    EXPECT_EQ(Left(list), 0);
    EventSystem::Press(0, {300, 50});
    EventSystem::Move(0, {280, 50});
    EventSystem::Move(0, {200, 50});
    EXPECT_NEAR(Left(list), -80, 0.5f);
}

TEST_F(ScrollTest, TheWheelStopsAtTheEnds) {
    ScrollRect& list = List();
    for (int i = 0; i < 9; ++i) EventSystem::Wheel({100, 50}, -1);
    EXPECT_NEAR(Left(list), -600, 0.5f);
}
}  // namespace
