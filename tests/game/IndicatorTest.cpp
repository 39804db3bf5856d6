#include "FarmTest.h"
#include "engine/Files.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Templates.h"
#include "game/map/BuildingUtils.h"
#include "game/map/GameUI.h"
#include "game/map/IndicatorField.h"
#include "game/ui/Interface.h"

namespace {

// The arrows at the edge of the screen that lead to things out of sight.
struct IndicatorTest : FarmTest {
    IndicatorTest() {
        Templates::Open(Files::Content("templates"));
        StartInterface();
        Open();
    }
    ~IndicatorTest() override { Templates::Clear(); }
};

}  // namespace

TEST_F(IndicatorTest, ArrowsStandAroundTheButtonsThatAreThere) {
    Templates::AddText("Field.xml",
                       R"(<Object><Object name="Sales"><Object name="A"/><Object name="B"/><Object name="C"/></Object>
        <Object name="Field" class="IndicatorField"><IndicatorPoint left="0" top="0"/><IndicatorPoint left="10" top="9" beside="Sales" count="1"/>
        <IndicatorPoint left="20" top="9" beside="Sales" count="2" more="true"/><IndicatorPoint right="0" bottom="0"/></Object></Object>)");
    Object& screen = *Templates::Make("Field", &GameUI::Here()->Host());
    auto& field = screen.Need<IndicatorField>("Field");
    const auto corner = [&](int shown) {
        for (int i = 0; i < 3; ++i) screen.Need("Sales").Children()[std::size_t(i)]->SetActive(i < shown);
        field.UpdateLines();
        return field.Lines.size() == 3 ? field.Lines[0].Point2.x : float(field.Lines.size());
    };
    EXPECT_EQ(corner(0), 2);
    EXPECT_EQ(corner(1), 10);
    EXPECT_EQ(corner(2), 20);
    EXPECT_EQ(corner(3), 20) << "this point also counts for more buttons";
}

TEST_F(IndicatorTest, ArrowsToNeighboursStandSideBySideAndNoneTwice) {
    std::vector<Object*> arrows;
    const auto point = [&](Building& to) { arrows.push_back(GameUI::Here()->AddUiIndicator(to)); };
    for (int i = 0; i < 3; ++i) {
        Add("field", 100, 40 + i);
        point(*Map().Place(player.Builds.back()));
    }
    play.Wait(1);
    for (int i = 0; i < 3; ++i) {
        const Vec2 way = (arrows[std::size_t(i)]->WorldPosition() - arrows[std::size_t((i + 1) % 3)]->WorldPosition()).xy();
        EXPECT_GT(way.Length(), 0.8f * arrows[0]->Rect->Width());
    }
    point(*BuildingUtils::GetBuildingById(player.Builds.back()->Id));
    play.Wait(1);
    const auto isShown = [&](int which) { return arrows[std::size_t(which)]->Get<CanvasGroup>()->Interactable; };
    EXPECT_TRUE(isShown(1) && isShown(3));
    EXPECT_FALSE(isShown(2));
}

TEST_F(IndicatorTest, ArrowsThatMakeRoomLeaveTheButtonsFree) {
    std::vector<Object*> arrows;
    for (int i = 0; i < 5; ++i) {
        Add("field", 100, 40 + i);
        Object& part = Object::Make("part");
        part.SetWorldPosition(Camera::Main()->Host().WorldPosition() + Vec3{100, -35 + float(i), 0});
        arrows.push_back(GameUI::Here()->AddUiIndicator(*Map().Place(player.Builds.back()), &part));
    }
    play.Wait(1);
    const Rect shop = GameUI::Here()->Host().Need("ButtonShop").Rect->OnScreen();
    for (const Object* arrow : arrows) {
        EXPECT_TRUE(arrow->Get<CanvasGroup>()->Interactable);
        EXPECT_FALSE(arrow->Rect->OnScreen().Touches(shop));
    }
}

TEST_F(IndicatorTest, NoArrowPointsFromTheMiddleToWhatLiesWithinTheScreen) {
    Add("field", 100, 40);
    Object& part = Object::Make("part");  // on the screen, though the building itself isn't
    part.SetWorldPosition(Camera::Main()->Host().WorldPosition() + Vec3{1, 1, 0});
    const Object* arrow = GameUI::Here()->AddUiIndicator(*Map().Place(player.Builds.back()), &part);
    play.Wait(1);
    EXPECT_FALSE(arrow->Get<CanvasGroup>()->Interactable);
}
