#include "WindowTest.h"
#include "base/StringUtils.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "game/core/Global.h"
#include "game/map/Game.h"
#include "game/map/MovedElement.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/Placement.h"
#include "game/ui/Scrollers.h"
#include "game/ui/UIUtils.h"

namespace {
struct Tapped final : BaseElement {
    std::string heard;
    void OnClick() override { heard += "click "; }
    void OnShortTap() override { heard += "short "; }
    void OnLongTap() override { heard += "long "; }
    void OnTapEnd() override { heard += "end "; }
};

class ElementTest : public WindowTest {
 protected:
    Tapped& Cell(Global::InputPlatform platform) {
        Global::Instance()->InpPlatform = platform;
        Object& object = RectTransform::Make("cell", &Canvas::Make("canvas").Host()).Host();
        object.Add<Image>();
        return object.Add<Tapped>();
    }
};

struct TapCase {
    const char* why;
    double seconds;
    float moved;
    const char* heard;
};

TEST_F(ElementTest, AFingerTapsByPressing) {
    constexpr TapCase kCases[] = {
        {"a quick one", 0.06, 0, "end click "},
        {"held a little: the description, then the click", 0.2, 5, "short end click "},
        {"25 pixels still count", 0.06, 25, "end click "},
        {"26 do not", 0.06, 26, "end "},
        {"held long: no click", 0.6, 0, "short long end "},
    };
    for (auto& one : kCases) {
        Tapped& cell = Cell(Global::InputPlatform::Touch);
        EventSystem::Press(0, {720, 405});
        Pass(one.seconds);
        EventSystem::Release(0, {720 + one.moved, 405});
        EXPECT_EQ(cell.heard, one.heard) << one.why;
        cell.Host().DestroyNow();
        Pass(0.4);  // otherwise the next tap would be the second of a double tap
    }
}

TEST_F(ElementTest, AMouseTapsByResting) {
    Tapped& cell = Cell(Global::InputPlatform::Mouse);
    EventSystem::Move(-1, {720, 405});
    Pass(0.4);
    EXPECT_EQ(cell.heard, "short ");
    Pass(0.7);
    EventSystem::Press(-1, {720, 405});
    Pass(0.6);  // a slow click
    EventSystem::Release(-1, {720, 405});
    EventSystem::Move(-1, {10, 10});
    EXPECT_EQ(cell.heard, "short long click end ");
}

TEST_F(ElementTest, AMouseLeavesACellAlsoWhenAFingerIsUsedMeanwhile) {
    Tapped& cell = Cell(Global::InputPlatform::Mouse);
    EventSystem::Move(-1, {720, 405});
    Pass(0.4);
    Global::Instance()->InpPlatform = Global::InputPlatform::Multitouch;  // a finger scrolls the list meanwhile
    EventSystem::Move(-1, {10, 10});
    EXPECT_EQ(cell.heard, "short end ");
}

// Shows its name in the description panel: as long as it is pressed, and for a while after a click.
struct Telling final : BaseElement {
    void OnClick() override { TellAWhile(); }
    void OnShortTap() override {
        PanelSystem::Get<PanelProductDescription>()->OpenWithDescription(*Host().Rect, Host().Name, "");
    }
};

TEST_F(ElementTest, ADescriptionClosesWithItsOwnCell) {
    Global::Instance()->InpPlatform = Global::InputPlatform::Multitouch;
    Object& canvas = Canvas::Make("canvas").Host();
    const auto cell = [&canvas](const char* name, float x) -> Object& {
        Object& object = RectTransform::Make(name, &canvas).Host();
        object.Add<Image>();
        object.Add<Telling>();
        object.SetPosition(Vec2{x, 405});
        return object;
    };
    Object &first = cell("first", 400), &second = cell("second", 900);
    const auto told = [] {
        const auto* panel = PanelSystem::Get<PanelProductDescription>();
        return panel->IsOpen() ? panel->TextOf("DescStorageCaption").Text() : "";
    };
    EventSystem::Press(0, {400, 405});
    EventSystem::Release(0, {400, 405});
    Pass(2.5);
    EXPECT_EQ(told(), "first");
    EventSystem::Press(0, {900, 405});
    Pass(1.5);
    EXPECT_EQ(told(), "second") << "the end of the first one's time doesn't close it";
    EventSystem::Press(1, {400, 405});
    Pass(0.5);
    EXPECT_EQ(told(), "first");
    EventSystem::Release(0, {900, 405});
    Pass(0.5);
    EXPECT_EQ(told(), "first") << "only the other finger was lifted";
    first.DestroyNow();  // its list is filled anew
    Pass(0.5);
    EXPECT_EQ(told(), "");
    second.DestroyNow();
}

// ---- dragging a cell out of its list, onto the farm ----------------------------------------------------------------

struct Tool final : MovedElement {
    std::string heard;
    Vec3 place;
    void OnMove(Vec3 point) override { place = point; }
    void OnBeginMove(PointerEvent&) override { heard += "begin "; }
    void OnEndMove(PointerEvent* event) override { heard += event ? "end " : "reset "; }
};

struct PullCase {
    const char* why;
    Vec2 way;
    bool pulls;
};

TEST_F(ElementTest, ADragAcrossScrollsAndADragUpPullsTheCellOut) {
    constexpr PullCase kCases[] = {{"20 degrees", {-188, 68}, false},
                                   {"straight up", {0, 200}, true},
                                   {"straight down", {0, -200}, true},
                                   {"45 degrees", {-140, 140}, true}};
    constexpr TemplateClass kClasses[] = {{"Tool", AddClass<Tool>}};
    Templates::AddClasses(kClasses);
    Templates::AddText(
        "Tools.xml",
        "<Object class='ScrollRect EmptyGraphic' way='horizontal' size='400 100'><Row name='Content' left='0' pivot='0 0.5' "
        "width='1000' align='left middle'>"
        "<Object name='Cell' class='Tool EmptyGraphic' size='100 100'><Image name='Icon'/></Object></Row></Object>");
    Global::Instance()->InpPlatform = Global::InputPlatform::Touch;
    Game& game = Object::Make("Game").Add<Game>();
    for (auto& one : kCases) {
        Object& list = *Templates::Make("Tools", &Canvas::Make("canvas").Host());
        Tool& tool = list.Need<Tool>("Cell");
        tool.Init(list.Get<ScrollRect>());
        UpdateLayouts();
        Vec2 from = list.Need("Cell").Rect->OnScreen().Center();
        EventSystem::Press(0, from);
        for (int step = 1; step <= 10; ++step) EventSystem::Move(0, from + one.way * (float(step) / 10)), Frame();
        if (!one.pulls) EventSystem::Move(0, from + Vec2{0, 200}), Frame();  // turning upwards later changes nothing
        EXPECT_EQ(tool.heard, one.pulls ? "begin " : "") << one.why;
        EXPECT_EQ(game.GameMode, one.pulls ? GameMode::UseTool : GameMode::Normal);
        if (one.pulls)
            EXPECT_NEAR(tool.place.y, from.y + one.way.y, 82) << one.why;  // at the finger, at most a tenth of the screen away
        EventSystem::Release(0, from + one.way);
        EXPECT_EQ(tool.heard, one.pulls ? "begin end " : "") << one.why;
        EXPECT_EQ(game.GameMode, GameMode::Normal);
        EXPECT_FALSE(game.MovedElement);
        list.Parent()->DestroyNow();
    }
}

TEST_F(ElementTest, ADragThatAPhoneCallEndsIsNoDrop) {
    Global::Instance()->InpPlatform = Global::InputPlatform::Touch;
    Object::Make("Game").Add<Game>();
    Object& object = RectTransform::Make("cell", &Canvas::Make("canvas").Host()).Host();
    object.Add<Image>();
    Tool& tool = object.Add<Tool>();
    tool.Init(nullptr, true);
    EventSystem::Press(0, {720, 405});
    for (const float y : {440.f, 500.f}) EventSystem::Move(0, {720, y}), Frame();
    EventSystem::Cancel(0);
    EXPECT_EQ(tool.heard, "begin reset ");
    object.Parent()->DestroyNow();
}

// ---- paged lists: 400 wide or high ---------------------------------------------------------------------

struct PageCase {
    float content, cell, from;
    const char* what;
    float to;
};

TEST_F(ElementTest, ListsPageAndRestOnTheirCells) {
    constexpr PageCase kAcross[] = {
        {1000, 100, 0, "on", -400},      {1000, 100, -400, "on", -600},   {1000, 100, -600, "back", -200},
        {1000, 100, -200, "back", 0},    {1000, 100, -250, "rest", -200}, {1000, 100, -350, "rest", -400},
        {1000, 100, -599, "rest", -599}, {300, 100, 0, "rest", 0},
    };
    constexpr PageCase kDown[] = {
        {1000, 100, 0, "on", 400},   {1000, 100, 550, "rest", 600}, {520, 100, 100, "rest", 120},
        {1000, 100, 500, "on", 600}, {1000, 100, 300, "back", 0},
    };
    auto check = [&](const PageCase& one, bool across) {
        std::string length = std::to_string(int(one.content)), cell = std::to_string(int(one.cell));
        std::string content =
            across ? "<Grid name='Content' left='0' pivot='0 0.5' rows='1' cell='" + cell + " 100' width='" + length + "'/>"
                   : "<Grid name='Content' top='0' pivot='0.5 1' columns='1' cell='100 " + cell + "' height='" + length + "'/>";
        Templates::AddText(
            "Paged.xml",
            std::string("<Object class='") + (across ? "HorizontalScroller" : "VerticalScroller") +
                "' size='400 400'><Object class='ScrollRect EmptyGraphic' way='" + (across ? "horizontal" : "vertical") + "'>" +
                content + "</Object><Object name='ButtonBack' class='Button'/><Object name='ButtonOn' class='Button'/></Object>");
        Object& list = *Templates::Make("Paged", &Canvas::Make("canvas").Host());
        Frame();
        auto& scroller = *list.Get<Scroller>();
        RectTransform& moved = *list.Need("Content").Rect;
        moved.SetAnchoredPosition(across ? Vec2{one.from, 0} : Vec2{0, one.from});
        scroller.UpdateControlButtons();
        std::string what = one.what;
        if (what == "on") scroller.ButtonOn_Click();
        if (what == "back") scroller.ButtonBack_Click();
        if (what == "rest") scroller.ScrollToPoint();
        Pass(0.5);
        EXPECT_NEAR(across ? moved.AnchoredPosition().x : moved.AnchoredPosition().y, one.to, 0.6f)
            << what << " from " << one.from << (across ? " across" : " down");
        list.Parent()->DestroyNow();
    };
    for (auto& one : kAcross) check(one, true);
    for (auto& one : kDown) check(one, false);
}

TEST_F(ElementTest, AListThatIsFilledLateRestsOnItsCellsAndYieldsToTheFinger) {
    Templates::AddText(
        "Late.xml",
        "<Object class='HorizontalScroller' size='400 400'><Object class='ScrollRect EmptyGraphic' way='horizontal'>"
        "<Row name='Content' left='0' pivot='0 0.5' width='100' fit='width'/></Object></Object>");
    Object& list = *Templates::Make("Late", &Canvas::Make("canvas").Host());
    Frame();
    RectTransform& content = *list.Need("Content").Rect;
    for (int i = 0; i < 10; ++i) RectTransform::Make("cell", &content.Host()).Host().Add<LayoutElement>().Preferred = {100, 100};
    UpdateLayouts();
    auto& scroller = *list.Get<Scroller>();
    content.SetAnchoredPosition({-260, 0});
    Frame();
    scroller.ScrollToPoint();
    Pass(0.5);
    EXPECT_NEAR(content.AnchoredPosition().x, -300, 0.6f);

    scroller.ScrollToStart();
    Pass(0.1);
    PointerEvent finger;
    list.GetInChildren<ScrollEvents>()->OnBeginDrag(finger);
    const float grabbed = content.AnchoredPosition().x;
    Pass(0.3);
    EXPECT_EQ(content.AnchoredPosition().x, grabbed);
}

TEST_F(ElementTest, AListPulledPastItsStartReturnsExactlyThere) {
    Templates::AddText("Pulled.xml", "<PagedRow name='Pulled' width='504' height='100' spacing='10' padding='5'/>");
    Object& list = *Templates::Make("Pulled", &Canvas::Make("canvas").Host());
    Object& content = list.Need("Content");
    for (int i = 0; i < 9; ++i) RectTransform::Make("card", &content).Host().Add<LayoutElement>().Preferred = {110, 100};
    Frame();
    list.Get<Scroller>()->UpdateControlButtons();
    const float start = content.Rect->AnchoredPosition().x;
    const Vec2 middle = list.Need("Viewport").Rect->OnScreen().Center();
    EventSystem::Press(0, middle);
    for (const float way : {40.f, 80.f, 120.f, 110.f}) {
        EventSystem::Move(0, middle + Vec2{way, 0});
        Frame();
    }
    EXPECT_GT(content.Rect->AnchoredPosition().x, start + 10);
    EventSystem::Release(0, middle + Vec2{110, 0});
    Pass(1);
    EXPECT_NEAR(content.Rect->AnchoredPosition().x, start, 0.1f);
}

TEST_F(ElementTest, ARowShowsWholeCards) {
    Templates::AddText("Shelf.xml", "<PagedRow name='Shelf' width='504' height='100' spacing='10' padding='5'/>");
    Object& shelf = *Templates::Make("Shelf", &Canvas::Make("canvas").Host());
    Object& content = shelf.Need("Content");
    for (int i = 0; i < 9; ++i) RectTransform::Make("card", &content).Host().Add<LayoutElement>().Preferred = {110, 100};
    Frame();
    auto& row = *shelf.Get<HorizontalScroller>();
    const auto expectWhole = [&](const char* when) {
        row.UpdateControlButtons();
        const Rect window = shelf.Need("Viewport").Rect->OnScreen();
        for (const Object* card : content.Children()) {
            const Rect at = card->Rect->OnScreen();
            const bool inside = at.x >= window.x - 0.5f && at.Right() <= window.Right() + 0.5f;
            EXPECT_TRUE(inside || at.Right() <= window.x + 0.5f || at.x >= window.Right() - 0.5f) << when << ": " << at.x;
        }
    };
    expectWhole("at first");
    row.ButtonOn_Click();
    Pass(0.5);
    expectWhole("a page on");
    for (const float turn : {1.f, -0.3f, -2.f}) {
        EventSystem::Wheel(content.Rect->OnScreen().Center(), turn);
        Pass(0.7);
        expectWhole("after the wheel");
    }
    const Vec2 middle = shelf.Need("Viewport").Rect->OnScreen().Center();
    EventSystem::Wheel(middle, 1);
    EventSystem::Press(0, middle);
    for (const float way : {20.f, 60.f}) EventSystem::Move(0, middle + Vec2{way, 0});
    const float held = content.Rect->AnchoredPosition().x;
    Pass(0.7);
    EXPECT_EQ(content.Rect->AnchoredPosition().x, held) << "a finger has taken it since";
    EventSystem::Release(0, middle + Vec2{60, 0});
    Pass(0.5);
    row.ScrollToObject(*content.Children()[4]->Rect, false);
    expectWhole("at the fifth");
    row.ScrollToEnd(false);
    expectWhole("at the end");
}

TEST_F(ElementTest, AListThatHasBecomeShortLosesItsArrows) {
    Templates::AddText(
        "Short.xml",
        "<Object class='HorizontalScroller' size='400 400'><Object class='ScrollRect EmptyGraphic' way='horizontal'>"
        "<Row name='Content' left='0' pivot='0 0.5' width='100' fit='width'/></Object>"
        "<Object name='ButtonOn' class='Button'/></Object>");
    Object& list = *Templates::Make("Short", &Canvas::Make("canvas").Host());
    Object& content = list.Need("Content");
    for (int i = 0; i < 6; ++i) RectTransform::Make("cell", &content).Host().Add<LayoutElement>().Preferred = {100, 100};
    Frame();
    auto& scroller = *list.Get<Scroller>();
    scroller.ScrollToStart(false);
    EXPECT_TRUE(list.Need("ButtonOn").ActiveSelf());
    for (int i = 0; i < 3; ++i) content.Children()[0]->DestroyNow();
    scroller.ScrollToEnd(false);
    EXPECT_FALSE(list.Need("ButtonOn").ActiveSelf());
}

TEST_F(ElementTest, ATooltipStandsBesideItsCellAndOnTheScreen) {
    struct Case {
        const char* why;
        Vec2 cell, size, corner;  // the cell's middle and size; the tooltip's lower left corner
        LastPlace last = LastPlace::AboveRight;
    };
    constexpr Case kCases[] = {
        {"above", {720, 405}, {80, 80}, {570, 445}},
        {"at the upper edge: to the left", {720, 750}, {80, 80}, {380, 700}},
        {"in the upper right corner: below, ending at the middle", {1380, 770}, {80, 80}, {1080, 630}},
        {"in the upper left corner: below to the right", {60, 770}, {80, 80}, {100, 630}},
        {"nowhere: above to the right", {720, 405}, {1440, 810}, {1440, 810}},
        {"nowhere, with the other last place: below to the right", {720, 405}, {1440, 810}, {1440, -100}, LastPlace::BelowRight},
    };
    Object& canvas = Canvas::Make("canvas").Host();
    for (const Case& one : kCases) {
        RectTransform &cell = RectTransform::Make("cell", &canvas), &tooltip = RectTransform::Make("tooltip", &canvas);
        cell.Set({0, 0}, {0, 0}, {0.5f, 0.5f}, one.cell, one.size);
        tooltip.SetSize({300, 100});
        PlaceBeside(tooltip, cell, one.last);
        EXPECT_NEAR(tooltip.OnScreen().x, one.corner.x, 0.1f) << one.why;
        EXPECT_NEAR(tooltip.OnScreen().y, one.corner.y, 0.1f) << one.why;
    }
}
}  // namespace

TEST_F(ElementTest, ATextTakesNoMoreLinesThanItNeeds) {
    constexpr float kWidest = 350;
    Label& text = RectTransform::Make("text", &Canvas::Make("canvas").Host()).Host().Add<Label>();
    text.SetStyle({.Size = 26});
    for (const char* words : {"Stellen Sie die Truhe woanders hin!", "Donaudampfschifffahrtsgesellschaft", "Ja", ""}) {
        text.SetText(words);
        UIUtils::FitText(text, kWidest);
        const float width = text.Get<LayoutElement>()->Preferred.x;
        EXPECT_LE(width, kWidest) << words;
        EXPECT_EQ(text.Layout().PreferredSize(width).y, text.Layout().PreferredSize(kWidest).y) << words;
    }
}

TEST_F(ElementTest, AMessageStaysNoLongerInRussianThanInEnglish) {
    EXPECT_EQ(StringUtils::ReadingLength("No room there"), 13u);
    EXPECT_EQ(StringUtils::ReadingLength("Там нет места"), 13u);
    EXPECT_EQ(StringUtils::ReadingLength("場所がない"), 15u);
}
