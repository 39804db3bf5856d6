#include "UiTest.h"
#include "engine/App.h"
#include "engine/ui/Label.h"

namespace {
class LayoutTest : public UiTest {};

struct PlaceCase {
    const char* attributes;
    const char* place;  // x y w h on the screen; the parent is 400 x 200 large and stands at 100, 100
};

TEST_F(LayoutTest, AttributesSayWhereThingsStand) {
    constexpr PlaceCase kCases[] = {
        {"", "100 100 400 200"},
        {"left='10' right='30' top='5' height='40'", "110 255 360 40"},
        {"width='100' height='50'", "250 175 100 50"},
        {"width='100' height='50' x='20' y='-10'", "270 165 100 50"},
        {"right='-16' top='-16' size='60 60'", "456 256 60 60"},
        {"left='25%' width='50%' bottom='10' height='20'", "200 110 200 20"},
        {"left='50%+10' width='80' height='20'", "310 190 80 20"},
        {"size='40 40' pivot='0 1'", "280 180 40 40"},
    };
    for (auto& one : kCases) {
        Object& made = Build(std::string("<Object left='100' bottom='100' width='400' height='200'><Object name='It' ") +
                             one.attributes + "/></Object>");
        EXPECT_EQ(Text(made.Need("It").Rect->OnScreen()), one.place) << one.attributes;
    }
}

TEST_F(LayoutTest, AnchorsFollowTheParentAndThePlaceFollowsTheAnchors) {
    RectTransform& parent = RectTransform::Make("parent", canvas);
    parent.Set({0, 0}, {0, 0}, {0, 0}, {0, 0}, {400, 200});
    RectTransform& child = RectTransform::Make("child", &parent.Host());
    child.Set({1, 0}, {1, 0}, {1, 0}, {-10, 10}, {50, 50});
    parent.SetSize({600, 200});
    EXPECT_EQ(Text(child.OnScreen()), "540 10 50 50");
    child.Host().SetPosition({300, 20, 0});  // after a move by hand it keeps the new distance
    parent.SetSize({700, 200});
    EXPECT_EQ(Text(child.OnScreen()), "350 20 50 50");
    RectTransform& other = RectTransform::Make("other", canvas);
    other.Set({0, 0}, {0, 0}, {0, 0}, {0, 0}, {100, 100});
    child.SetAnchoredPosition({-10, 10});
    child.Host().SetParent(&other.Host());
    EXPECT_EQ(Text(child.OnScreen()), "40 10 50 50");
}

struct LineCase {
    const char* why;
    const char* line;
    const char* members;
    const char* places;  // of A, B and C in a line at the lower left of 300 x 100
};

TEST_F(LayoutTest, LinesPlaceTheirMembers) {
    constexpr LineCase kCases[] = {
        {"side by side in the middle", "<Row spacing='10'", "<Object name='A' size='40 20'/><Object name='B' size='60 40'/>",
         "95 40 40 20|145 30 60 40"},
        {"spare room goes to flexible members", "<Row align='left top'",
         "<Object name='A' size='40 20'/><Object name='B' height='20' flex='1 0'/>", "0 80 40 20|40 80 260 20"},
        {"padding, and members as wide as the column", "<Column padding='10 20' stretch='true' align='left top'",
         "<Object name='A' size='40 20'/>", "10 60 280 20"},
        {"inactive and free members leave no gap", "<Row align='left bottom'",
         "<Object name='X' size='50 50' active='false'/><Object name='A' size='40 20'/><Object name='Y' free='true' size='9 "
         "9'/><Object name='B' size='10 10'/>",
         "0 0 40 20|40 0 10 10"},
        {"spare room between the members", "<Row even='true' align='left bottom'",
         "<Object name='A' size='40 20'/><Object name='B' size='40 20'/>", "0 0 40 20|260 0 40 20"},
        {"a grid breaks its lines", "<Grid cell='120 30' spacing='10'", "<Object name='A'/><Object name='B'/><Object name='C'/>",
         "0 70 120 30|130 70 120 30|0 30 120 30"},
        {"a grid of two rows fills columns", "<Grid cell='50 40' rows='2' align='left top'",
         "<Object name='A'/><Object name='B'/><Object name='C'/>", "0 60 50 40|0 20 50 40|50 60 50 40"},
    };
    for (auto& one : kCases) {
        Object& made = Build(std::string(one.line) + " left='0' bottom='0' width='300' height='100'>" + one.members + "</" +
                             std::string(one.line + 1, std::string_view(one.line + 1).find(" ")) + ">");
        std::string places;
        for (const char* name : {"A", "B", "C"})
            if (Object* member = made.Find(name)) places += (places.empty() ? "" : "|") + Text(member->Rect->OnScreen());
        EXPECT_EQ(places, one.places) << one.why;
    }
}

TEST_F(LayoutTest, AFrameFollowsItsContentAndNothingElseIsLaidOut) {
    Object& made = Build(
        "<Column name='Frame' left='0' bottom='0' width='10' height='10' fit='width height' padding='5'>"
        "<Object name='A' size='40 20'/><Row name='Inner' spacing='4'><Object name='B' size='30 30'/></Row></Column>");
    EXPECT_EQ(Text(made.Rect->Local()).substr(8), "50 60");
    Object& more = RectTransform::Make("More", &made.Need("Inner")).Host();
    UpdateLayouts();
    EXPECT_EQ(made.Rect->Size(), (Vec2{144, 130}));
    more.Destroy();
    Frames(1);
    EXPECT_EQ(made.Rect->Size(), (Vec2{50, 60}));
}

TEST_F(LayoutTest, TheCanvasHoldsAtLeastItsReferenceOnEveryScreen) {
    struct {
        int width, height;
        Vec2 canvas;
    } kScreens[] = {{1440, 900, {1440, 900}}, {720, 405, {1440, 810}}, {1800, 810, {1800, 810}}, {800, 600, {1440, 1080}}};
    for (auto& screen : kScreens) {
        Screen::Resize(screen.width, screen.height);
        App::Resized();
        EXPECT_NEAR(canvas->Rect->Width(), screen.canvas.x, 0.1f);
        EXPECT_NEAR(canvas->Rect->Height(), screen.canvas.y, 0.1f);
        EXPECT_EQ(Text(canvas->Rect->OnScreen()), "0 0 " + std::to_string(screen.width) + " " + std::to_string(screen.height));
    }
}
}  // namespace
