#include "FarmTest.h"

#include "engine/App.h"
#include "engine/Input.h"
#include "engine/draw/Animator.h"
#include "engine/draw/Collider.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Screen.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/Global.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/CoordUtils.h"
#include "game/map/MapKind.h"
#include "game/map/SelectorBuild.h"
#include "records/Social.h"
#include "records/static/Farm.h"

namespace {

constexpr std::int64_t kYardX = 44, kYardY = -22;  // the first cell of the home yard, which has 17 x 15

}  // namespace

TEST(CoordUtilsTest, LeadsBetweenTheFrames) {
    EXPECT_EQ(CoordUtils::DataToGrid(0, 7), (Cell{7, 0}));
    EXPECT_EQ(CoordUtils::GridToData({-54, 0}), (DataCell{0, -54}));
    const Cells cells = MapGrid::Footprint(CoordUtils::DataToGrid(10, 5), 3, 2);  // 3 x 2 at data (10, 5)
    EXPECT_EQ(cells, (Cells{{5, -10}, {5, -11}, {5, -12}, {6, -10}, {6, -11}, {6, -12}}));
    for (Cell cell : cells) {
        const DataCell data = CoordUtils::GridToData(cell);
        EXPECT_TRUE(data.x >= 10 && data.x <= 12 && data.y >= 5 && data.y <= 6);
    }
}

TEST(CoordUtilsTest, CrossesLines) {
    EXPECT_EQ(CoordUtils::LineIntersectionPoint({0, 0}, {4, 4}, {0, 2}, {2, 0}), (Vec2{1, 1}));
    EXPECT_FALSE(CoordUtils::LineIntersectionPoint({0, 0}, {1, 1}, {0, 1}, {1, 2})) << "parallel";
    EXPECT_TRUE(CoordUtils::SectionIntersectionPoint({0, 0}, {1, 0}, {1.05f, -1}, {1.05f, 1})) << "up to 0.1 beyond the end";
    EXPECT_FALSE(CoordUtils::SectionIntersectionPoint({0, 0}, {1, 0}, {1.2f, -1}, {1.2f, 1}));
    struct AngleCase {
        Vec2 direction;
        float degrees;
    };
    for (auto [direction, degrees] :
         {AngleCase{{1, 0}, 0}, {{0, 1}, 90}, {{-1, 0}, 180}, {{0, -1}, 270}, {{-1, -1}, 225}, {{0, 0}, 0}})
        EXPECT_NEAR(CoordUtils::CalculateAngle360(direction), degrees, 0.01f);
}

TEST(MapKindTest, ANewPictureCanBeTouchedBeforeItHasAnOutline) {
    const Outline outline = MapKind::OutlineOf(Sprites::Add("map/new", Picture(40, 20), {10, 5}));
    EXPECT_EQ(outline, (Outline{Vec2{-10, -5} / kSpritePixels, Vec2{30, -5} / kSpritePixels, Vec2{30, 15} / kSpritePixels,
                                Vec2{-10, 15} / kSpritePixels}));
}

using MapTest = FarmTest;

TEST_F(MapTest, KnowsTheCellUnderAPointAndItsDepth) {
    Open();
    const Vec2 origin = Map().Host().WorldPosition().xy();
    EXPECT_EQ(Map().GetCellCoordinates(origin + Vec2{0, 0.55f})->Iso, (Cell{0, 0}));
    EXPECT_EQ(Map().GetCellCoordinates(origin + Vec2{1.1f, 1.1f})->Iso, (Cell{1, 0}));
    EXPECT_EQ(Map().GetCellCoordinates(origin + Vec2{1.1f, 0})->Iso, (Cell{0, -1}));
    EXPECT_FALSE(Map().GetCellCoordinates(origin + Vec2{-300, 0}));
    struct DepthCase {
        Cell cell;
        float z;
    };
    for (auto [cell, z] : {DepthCase{{0, 0}, -113.34f},
                           {{55, 0}, 186.4f},
                           {{-54, 0}, -407.65f},
                           {{-54, -109}, -1007.14f},
                           {{10, -20}, -168.85f},
                           {{11, -21}, -168.9f}})
        EXPECT_NEAR(Map().PlaceOf(cell).z, z, 0.006f) << cell.x << "," << cell.y;
}

// Things beside a building are drawn over its picture if they are in front of it, and under it if they are behind.
TEST_F(MapTest, WhatStandsBeforeABuildingCoversIt) {
    struct Footprint {
        const char* kind;
        int width, height;
    };
    for (auto [kind, width, height] :
         {Footprint{"barn", 4, 4}, {"hen_house", 3, 3}, {"delivery", 4, 3}, {"pier", 5, 4}, {"wooden_bridge", 2, 4}}) {
        player.Builds.clear();
        constexpr std::int64_t x = 48, y = -18;
        Add(kind, x, y);
        for (int i = 0; i < width; ++i) Add("field", x + i, y - 1), Add("field", x + i, y + height);
        for (int i = 0; i < height; ++i) Add("field", x - 1, y + i), Add("field", x + width, y + i);
        Open();
        Building* middle = BuildingUtils::GetBuildingByType(kind);
        ASSERT_TRUE(middle) << kind;
        for (Building* field : BuildingUtils::GetBuildingsByType("field")) {
            const auto& at = *field->DynamicData;
            const bool inFront = at.Y < y || at.X >= x + width;
            EXPECT_EQ(field->View.Content().WorldZ() < middle->View.Content().WorldZ(), inFront)
                << kind << " and " << at.X << "," << at.Y;
        }
    }
}

TEST_F(MapTest, TouchesWhatTheOutlineShows) {
    auto& tree = Add("apple_tree", 52, -15);
    auto& behind = Add("barn", 48, -14);
    Open();
    // This point is within the picture's box, but beside the crown: it belongs to the barn behind the tree.
    const Rect box = ViewOf(tree).Get<PolygonCollider>()->WorldBox();
    const Vec2 beside{box.x + box.w * 0.04f, box.Top() - box.h * 0.04f}, crown{box.Center().x, box.Top() - box.h * 0.3f};
    EXPECT_EQ(&Collider::NearestAt(crown).front()->Host(), &ViewOf(tree).Host());
    const auto below = Collider::NearestAt(beside);
    EXPECT_TRUE(below.empty() || &below.front()->Host() == &ViewOf(behind).Host());
}

TEST_F(MapTest, TellsWhichCellsAreFree) {
    auto& barn = Add("barn", 48, -14);
    Open();
    const Cell anchor = CoordUtils::DataToGrid(48, -14), free = CoordUtils::DataToGrid(54, -14);
    const Building* own = &*ViewOf(barn).Owned();
    struct Case {
        const char* why;
        bool expected, answer;
    };
    Map().AddReservedTiles(CoordUtils::DataToGrid(kYardX, kYardY));
    for (const Case& test : {
             Case{"the place where it stands already", false, Map().CanBuildHere(MapGrid::Footprint(anchor, 4, 4), own)},
             {"one cell further, over its own cells", true,
              Map().CanBuildHere(MapGrid::Footprint(anchor + Cell{0, -1}, 4, 4), own)},
             {"without a building", false, Map().CanBuildHere(MapGrid::Footprint(free, 1, 1), nullptr)},
             {"free land", true, Map().CanBuildHere(free)},
             {"under the barn", false, Map().CanBuildHere(anchor + Cell{1, -1})},
             {"land that is not bought", false, Map().CanBuildHere(CoordUtils::DataToGrid(63, -22))},
             {"the sea", false, Map().CanBuildHere(CoordUtils::DataToGrid(60, 40))},
             {"reserved", false, Map().CanBuildHere(CoordUtils::DataToGrid(kYardX, kYardY))},
         })
        EXPECT_EQ(test.answer, test.expected) << test.why;
    EXPECT_EQ(Map().AvailabilityOf(CoordUtils::DataToGrid(56, 8))->BuildId, CellAvailability::kSubmarineDrop);
    EXPECT_EQ(Map().AvailabilityOf(anchor)->BuildId, barn.Id);

    std::erase(player.Builds, ViewOf(barn).BuildData());
    ViewOf(barn).Owned()->LeaveMap();
    EXPECT_TRUE(Map().CanBuildHere(anchor)) << "at once, not in the next frame";
    EXPECT_EQ(Map().ViewAt(anchor), nullptr);
    EXPECT_EQ(BuildingUtils::GetBuildingByType("barn"), nullptr);
}

TEST_F(MapTest, LandThatWaitsForALevelOpensWithIt) {
    player.Regions.emplace_back("_1");
    player.Level = 3;
    Open();
    const Cell orchard = CoordUtils::DataToGrid(42, -11);
    EXPECT_FALSE(Map().CanBuildHere(orchard));
    player.Level = 4;
    EventManager::TriggerEvent(E_ChangeLevel{4});
    EXPECT_TRUE(Map().CanBuildHere(orchard));
}

TEST_F(MapTest, FindsFreePlaces) {
    for (std::int64_t x = 0; x < 17; ++x)
        for (std::int64_t y = 0; y < 15; ++y)
            if (x != 3 || y != 4) Add("field", kYardX + x, kYardY + y);
    Open();
    const Cell only = CoordUtils::DataToGrid(kYardX + 3, kYardY + 4);
    const Vec2 far = Map().GetCellCoordinates(CoordUtils::DataToGrid(kYardX, kYardY))->Map;
    EXPECT_EQ(Map().GetFreeMapCells(5), Cells{only});
    EXPECT_EQ(Map().GetFirstNearestFreeMapCell(far, 1, 1)->Iso, only);
    EXPECT_EQ(Map().GetFirstNearestFreeMapCell(far, 2, 1)->Iso, CoordUtils::DataToGrid(kYardX, kYardY))
        << "nothing fits: the cell itself";
    EXPECT_EQ(Map().GetAroundFreeMapCell(Map().GetCellCoordinates(only + Cell{1, 0})->Map, 1, 1)->Iso, only);
    Map().AddReservedTiles(only);
    EXPECT_TRUE(Map().GetFreeVisibleMapCells(1).empty());
}

TEST_F(MapTest, ProposesAPlaceInSightAndTellsWhatIsInTheWay) {
    const DataCell gap{44, -17}, seen{58, -8}, fence{55, -20};  // the gap is between the two roofs
    Add("guest_house", 45, -18), Add("hen_house", 45, -21), Add("wooden_fence", fence.x, fence.y);
    for (std::int64_t x = kYardX; x < kYardX + 17; ++x)
        for (std::int64_t y = kYardY; y < kYardY + 15; ++y)
            if (const DataCell at{x, y}; at != gap && at != seen && at != fence && (x < 45 || x > 47 || y > -16 || y < -21))
                Add("field", x, y);
    Open();
    const auto near = Map().GetCellCoordinates(CoordUtils::DataToGrid(gap));
    EXPECT_TRUE(Map().IsVisible(near->Iso)) << "at least its middle is in sight";
    EXPECT_EQ(Map().ProposePlace(*BuildingUtils::GetBuildData("haystack"), near)->Iso, CoordUtils::DataToGrid(seen));
    EXPECT_EQ(Map().ToClear({CoordUtils::DataToGrid(fence)}), "wooden_fence") << "the player can move it";
    EXPECT_EQ(Map().ToClear({CoordUtils::DataToGrid(45, -18)}), "") << "a house stays";
}

TEST_F(MapTest, PeopleNeverStandInTheSamePlace) {
    Add("guest_house", kYardX, kYardY + 15), Add("market", kYardX + 4, kYardY + 15);  // behind the yard
    for (std::int64_t x = 0; x < 17; ++x)
        for (std::int64_t y = 0; y < 15; ++y)
            if (x != 3 || y != 12) Add("field", kYardX + x, kYardY + y);
    Open();
    play.Wait(10);
    int shown = 0;
    for (const char* who : {"person_alfred", "person_lara"}) shown += Map().Host().Find(who)->Get<SkeletonAnimator>()->Enabled();
    EXPECT_EQ(shown, 1) << "there is room for one";
}

TEST_F(MapTest, BuildsTheSameFarmAgain) {
    Add("barn", 48, -14);
    Add("field", 55, -20);
    Add("field", 55, -20);  // two at one place: the first one stays
    Add("no_such_kind", 44, -22);
    Sprites::Add("map/withdrawn", Picture(40, 20));  // the picture exists, but the tables no longer have this kind
    Add("withdrawn", 46, -22);
    Open();
    const auto all = [] {
        std::vector<std::string> names;
        for (const Object* object : Map().Host().Children()) names.push_back(object->Name);
        return names;
    };
    const auto before = all();
    const std::size_t roots = World::Roots().size();
    const auto replaces = std::make_shared<Net::AuthResponse::Build>(*player.Builds.back());
    EXPECT_FALSE(TheGame().Map->Place(replaces)) << "nor does it appear later";
    EXPECT_EQ(TheGame().Buildings.Count(), 2u);
    EXPECT_TRUE(Logged("Other building in"));
    Open();
    EXPECT_EQ(all(), before);
    EXPECT_EQ(World::Roots().size(), roots);
}

// While a building hangs over taken cells, it is reddish and transparent, but its animals keep their colours.
TEST_F(MapTest, ABuildingThatFitsAgainLooksAsBefore) {
    const auto &yard = Add("cow_house", 48, -14), &greenhouse = Add("greenhouse", 54, -14);
    Open();
    for (const auto* build : {&yard, &greenhouse}) {
        BuildingView& view = ViewOf(*build);
        const auto parts = view.Host().AllInChildren<Renderer>();
        const auto looks = [&] {
            std::vector<Color> tints;
            for (const Renderer* part : parts) tints.push_back(part->Tint());
            return tints;
        };
        const auto before = looks();
        view.SetCanNotBuild();
        EXPECT_LT(parts.front()->Tint().g, 1);
        for (const Renderer* part : parts) {
            EXPECT_EQ(part->Tint().a, 0.5f);
            if (part->Host().Name == "cow1") EXPECT_EQ(part->Tint().g, 1);
        }
        view.SetCanBuild();
        EXPECT_EQ(looks(), before) << build->Type;
    }
}

TEST_F(MapTest, ASprinklersAreaHasItsColourAlsoAfterAMove) {
    const auto& sprinkler = Add("sprinkle", 48, -14);
    Open();
    BuildingView& view = ViewOf(sprinkler);
    const auto colour = [&view] {
        view.Owned()->Behavior->Activate();
        return view.Host().GetInChildren<SelectorBuild>()->Host().GetInChildren<SpriteRenderer>()->Tint();
    };
    const Color before = colour();
    view.SetCanBuild();
    EXPECT_EQ(colour(), before);
}

TEST_F(MapTest, ASignThatWasMadeHiddenTurnsFromTheStart) {
    Object& place = Object::Make("place");
    place.SetActive(false);
    const Spinner& sign = Spinner::Make(&place, "icons/refresh", Spinner::kWaitResponse);
    Pass(1);
    place.SetActive(true);
    EXPECT_EQ(sign.Host().Turn(), 0) << "it would jump back to this angle at each turn";
}

// Buildings that a region shows before it is bought are copies: changing them leaves the configuration as it is.
TEST_F(MapTest, LeavesTheConfigurationAlone) {
    Open();
    ASSERT_FALSE(TheGame().NotOpenedBuildings.empty());
    for (const auto& building : TheGame().NotOpenedBuildings) {
        EXPECT_FALSE(building->View.RegionId.empty());
        EXPECT_TRUE(building->Slots.empty());
        building->DynamicData->X = -200;
    }
    for (const auto& region : Session::Config()->RegionDatas)
        for (const auto& build : region.Builds) EXPECT_GE(build.X, 0);
}

TEST_F(MapTest, PutsPresentsBack) {
    const Cell cell = CoordUtils::DataToGrid(50, -15);
    auto& saved = DataStoreManager::Instance().Data()->GiftCell;
    const auto box = [] { return BuildingUtils::GetBuildingById(CellAvailability::kMyGift); };
    struct Case {
        const char* why;
        std::int64_t level, collected;
        bool saved, there;
    };
    for (const Case& test : {Case{"it waited there", 30, 0, true, true},
                             {"collected just now", 30, kNow, true, false},
                             {"no gifts for beginners", 0, 0, true, false},
                             {"none was there", 30, 0, false, false}}) {
        player.Level = test.level;
        player.Custom["giftTimer"] = RawJson::Of(test.collected);
        saved = test.saved ? std::optional(Vec2{float(cell.x), float(cell.y)}) : std::nullopt;
        Open();
        EXPECT_EQ(box() != nullptr, test.there) << test.why;
        Map().RebuildAvailability();
        EXPECT_EQ(Map().AvailabilityOf(cell)->BuildId == CellAvailability::kMyGift, test.there) << test.why;
    }
    player.Level = 30;
    player.Custom["giftTimer"] = RawJson::Of(std::int64_t(0));
    saved = Vec2{float(cell.x), float(cell.y)};
    Add("barn", 50, -15);  // somebody built on it meanwhile
    Open();
    ASSERT_TRUE(box());
    EXPECT_TRUE(Map().ViewAt(cell) && Map().ViewAt(cell)->Kind() == "barn");
    EXPECT_FALSE(*saved == (Vec2{float(cell.x), float(cell.y)}));

    const Cell behind = CoordUtils::DataToGrid(51, -11);
    saved = Vec2{float(behind.x), float(behind.y)};
    Open();
    ASSERT_TRUE(box());
    EXPECT_FALSE(Map().ViewAt(behind)) << "the barn hides it there, and no other present comes before it is opened";
    box()->LeaveMap();
    EXPECT_FALSE(saved);
}

TEST_F(MapTest, ShowsAFriendsFarmWithItsPresent) {
    Global& global = *Global::Instance();
    auto other = std::make_shared<Net::AuthResponse::Player>(player);
    other->ShortUid = 77;
    player.Friends->List[77] = std::make_shared<Net::AuthResponse::Friend>(Net::AuthResponse::Friend{.Gift = true});
    global.FullData->Player = other;
    global.IsFriendFarm = true;
    Open();
    EXPECT_TRUE(BuildingUtils::GetBuildingById(CellAvailability::kFriendGift));
    player.Friends->List[77]->Gift = false;
    Open();
    EXPECT_FALSE(BuildingUtils::GetBuildingById(CellAvailability::kFriendGift));
}

// ---- camera -------------------------------------------------------------------------------------

TEST_F(MapTest, ZoomsAboutTheFinger) {
    Open();
    const Vec2 finger{300, 500}, flipped{300, 810 - 500};  // Play counts points from the top
    const Vec2 world = Cam().Eye().ToWorld(finger);
    const float zoom = Cam().Zoom(), seen = Cam().Eye().Size;
    play.Wheel(1, flipped);
    play.Frames(30);
    EXPECT_LE(Cam().Zoom(), zoom - 0.4f);
    EXPECT_LT(Cam().Eye().Size, seen - 0.1f) << "also after the zoom has come to rest";
    EXPECT_LT((Cam().Eye().ToWorld(finger) - world).Length(), 0.06f);
    Global::Instance()->InpPlatform = Global::InputPlatform::Multitouch;
    play.Pinch(flipped, 100, 200);
    play.Frames(30);
    EXPECT_LT(Cam().Zoom(), zoom - 1);
    EXPECT_LT((Cam().Eye().ToWorld(finger) - world).Length(), 0.1f);
}

TEST_F(MapTest, StaysOnTheLandAndRemembersTheZoom) {
    Open();
    const Box land = TheGame().MapBg->Bounds;
    for (Vec2 to : {Vec2{-500, 0}, {500, 500}, {0, -500}}) {
        Cam().GoToZoomByStep(to, -1, false);
        play.Wait(8);
        const Rect view = Cam().Eye().View();
        EXPECT_FALSE(Cam().IsFlying());
        EXPECT_GE(view.x, land.Center.x - land.Extents.x - 0.1f);
        EXPECT_LE(view.Right(), land.Center.x + land.Extents.x + 0.1f);
        EXPECT_GE(view.y, land.Center.y - land.Extents.y - 0.1f);
        EXPECT_LE(view.Top(), land.Center.y + land.Extents.y + 0.1f);
    }
    Cam().ZoomIn();
    const float zoom = Cam().Zoom();
    Open();
    EXPECT_FLOAT_EQ(Cam().Zoom(), zoom);
}

TEST_F(MapTest, FillsAlsoTheWidestScreenWithLand) {
    Open();
    const float land = 2 * TheGame().MapBg->Bounds.Extents.x;
    for (const int height : {810, 437, 405, 270}) {
        Screen::Resize(1440, height);  // the view has been zoomed out as far as the screen before allowed
        App::Resized();
        play.Wait(3);
        EXPECT_LE(Cam().Eye().View().w, land) << height;
        for (int i = 0; i < 6; ++i) Cam().ZoomOut();
        play.Wait(3);
        EXPECT_LE(Cam().Eye().View().w, land) << height;
    }
}

TEST_F(MapTest, DragsTheLandWithTheFinger) {
    Open();
    for (auto platform : {Global::InputPlatform::Mouse, Global::InputPlatform::Multitouch}) {
        Global::Instance()->InpPlatform = platform;
        Input::PretendTouch(platform == Global::InputPlatform::Multitouch);
        const Vec2 from{700, 400}, to{500, 300};
        const Vec2 touched = Cam().Eye().ToWorld({from.x, 810 - from.y});
        play.Drag(from, to);
        EXPECT_LT((Cam().Eye().ToWorld({to.x, 810 - to.y}) - touched).Length(), 0.15f);
    }
    Cam().GoToZoomBySize({0, 20}, 12);
    play.Wait(4);
    EXPECT_FALSE(Cam().IsOwnView());
    play.Drag({700, 400}, {600, 400}, 2);
    EXPECT_TRUE(Cam().IsOwnView()) << "also after a slow drag";
    Input::PretendTouch(false);
}

TEST_F(MapTest, ZoomsByTheButtonsAlsoDuringAFlight) {
    Open();
    const float before = Cam().Eye().Size;
    Cam().GoToZoomByStep({30, 0}, -1, false);
    play.Wait(0.5f);
    EXPECT_TRUE(Cam().IsFlying());
    Cam().ZoomIn();
    play.Wait(4);
    EXPECT_LT(Cam().Eye().Size, before - 1);
    EXPECT_FALSE(Cam().IsFlying()) << "it has arrived";
    Cam().GoToZoomBySize({500, 0}, 18);
    play.Wait(5);
    EXPECT_FALSE(Cam().IsFlying()) << "the land ends before that place, and so does the zoom";
}

TEST_F(MapTest, GlidesOnAfterAFlickUnlessTheFingerRests) {
    Open();
    for (const int rests : {0, 1, 2}) {
        Input::SendMouse({900, 350});
        play.Frames(1);
        Input::SendButton({900, 350}, true);
        for (float x = 900; x >= 700; x -= 40) play.Frames(1), Input::SendMouse({x, 350});
        play.Frames(1 + rests);  // frames without a movement
        const float before = Cam().Host().Position().x;
        Input::SendButton({700, 350}, false);
        play.Wait(1);
        EXPECT_EQ(Cam().Host().Position().x - before > 1, rests < 2) << rests;
    }
}

TEST_F(MapTest, ReturnsToThePlayersZoom) {
    Open();
    const float own = Cam().Zoom();
    Cam().GoToZoomBySize({0, 0}, 6);
    play.Wait(4);
    EXPECT_FLOAT_EQ(Cam().Zoom(), 6);
    Cam().GoToZoomBySize({1, 0}, 7);
    EXPECT_FLOAT_EQ(DataStoreManager::Instance().Data()->CameraDefaultSize, own) << "for the next run";
    Cam().ResetZoom();
    EXPECT_FLOAT_EQ(Cam().Zoom(), own);
}
