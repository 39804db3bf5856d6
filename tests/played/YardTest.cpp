#include "FarmContent.h"
#include "PlayedTest.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Collider.h"
#include "engine/draw/Screen.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/production/SlotUtils.h"
#include "game/production/YardAnimal.h"
#include "game/production/YardBehaviour.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowSystem.h"
#include "server/GameServer.h"

namespace {

struct YardTest : PlayedTest {
    void Open() {
        OpenServer(0, content.Path);
        EnterFarm();
    }
    static YardBehaviour& The(std::string_view kind) { return *BuildingUtils::GetBehaviourByBuildingType<YardBehaviour>(kind); }
    // One letter for each animal: hungry, producing, ready; "-" for a place without an animal.
    static std::string Animals(std::string_view kind) {
        std::string states;
        for (const auto& animal : The(kind).Animals()) states += animal->Inited() ? "hpr"[int(animal->State())] : '-';
        return states;
    }
    // Where a place on the map is in a screenshot, as Play counts pixels.
    static Vec2 OnScreen(Vec2 place) {
        const Vec2 at = Camera::Main()->ToScreen(place);
        return {at.x, float(Screen::Height()) - at.y};
    }
    // Drags a tool or feed from the panel over all animals, or over the bubbles above them. Returns their states before the
    // finger is lifted.
    std::string Sweep(const char* entry, std::string_view kind, float above = 0.3f) {
        Wait(1);  // until the camera has zoomed in
        Press(PointOf(entry));
        for (const auto& animal : The(kind).Animals())
            if (animal->Inited()) MoveTo(OnScreen(animal->Host().WorldPosition().xy() + Vec2{0, above}), 0.1f);
        const std::string states = Animals(kind);
        Release();
        return states;
    }

    FarmContent content{{.Level = 6,
                         .Consums = {{"coins", 100}, {"ruby", 50}, {"feed_chicken", 6}, {"feed_cow", 2}},
                         .Custom = {{"barnFilled", 8}, {"siloFilled", 0}},
                         .Builds = {{.X = 47, .Y = -16, .Type = "hen_house", .Slots = 2},
                                    {.X = 53, .Y = -17, .Type = "cow_house", .Produce = "milk", .Slots = 3}}}};
};

}  // namespace

TEST_F(YardTest, HensAreFedAndGiveEggs) {
    Open();
    EXPECT_EQ(Animals("hen_house"), "hh---");
    Tap("hen_house");
    Sweep("feed_chicken", "hen_house");
    EXPECT_EQ(Animals("hen_house"), "pp---") << "one drag feeds all";
    UntilAnswered();
    EXPECT_EQ(Amount("feed_chicken"), 4);

    Tap("place");
    Until("a third hen", [] { return Animals("hen_house") == "pph--"; });
    EXPECT_EQ(Amount("coins"), 85);
    Tap("feed_chicken");
    EXPECT_EQ(Animals("hen_house"), "ppp--");
    UntilAnswered();
    Tap("ButtonSkip");
    Tap("ButtonOK");
    Until("the first egg", [] { return The("hen_house").IsCanHarvest(); });

    Wait(121);
    EXPECT_EQ(Animals("hen_house"), "rrr--");
    Tap("hen_house");
    EXPECT_EQ(Sweep("egg_basket", "hen_house", 1.4f), "hhh--") << "the basket also collects from the bubbles above the hens";
    Until("three eggs", [] { return Amount("egg") == 3; });
}

TEST_F(YardTest, CowsWhoseMilkWasRemovedFromTheTablesCanBeFedAgain) {
    const TempFolder folder;
    OpenServer(0, content.Path, folder.Path);
    EnterFarm();
    ASSERT_EQ(Animals("cow_house"), "rrr--");
    Reopen([&] {
        content.Change("productDatas", R"("id": "milk")", R"("id": "whole_milk")");
        content.Change("buildDatas", R"("produce": ["milk"])", R"("produce": ["whole_milk"])");
        OpenServer(0, content.Path, folder.Path);
    });
    Until("farm");
    Tap("cow_house");
    Sweep("milk_bucket", "cow_house");
    EXPECT_EQ(Animals("cow_house"), "hhh--");
}

TEST_F(YardTest, AToolThatIsDroppedOnTheHouseIsUsedForAllAnimals) {
    Open();
    const auto drop = [this](const char* entry, const char* kind) {
        Tap(kind);
        Wait(1);
        const BuildingView& view = The(kind).View();
        const Vec2 roof = (view.Host().WorldPosition() + view.CenterTopObject).xy() - Vec2{0, 0.6f};
        Press(PointOf(entry));
        MoveTo(OnScreen(roof), 0.3f);
        Release();
        Wait(1);  // until the panel is back
    };
    drop("feed_chicken", "hen_house");
    EXPECT_EQ(Animals("hen_house"), "pp---");
    drop("milk_bucket", "cow_house");
    EXPECT_EQ(Animals("cow_house"), "hhh--");
    UntilAnswered();
}

TEST_F(YardTest, AnimalsAreBoughtByADragAndMoveWithTheirYard) {
    Open();
    Tap("hen_house");
    Wait(1);
    Drag("place", "hen2");
    Until("one more hen", [] { return The("hen_house").Building.Slots.size() > 2; });
    UntilAnswered();
    EXPECT_EQ(Amount("coins"), 85) << "only one was bought: the next one costs more and needs a drag of its own";

    Tap("ButtonMoveBuildings");
    Wait(1);
    Tap("hen2");
    Until("the whole yard to be moved", [] { return Game::Here()->MovedBuilding == The("hen_house").Building; });
}

TEST_F(YardTest, RubiesArePaidOnlyForTheAnimalThatThePanelShows) {
    Open();
    const auto slots = The("hen_house").Building.Slots;
    Tap("hen_house");
    Tap("feed_chicken");
    Wait(20);
    Tap("feed_chicken");
    Wait(90);
    Until("another second", [now = GameClock::Now()] { return GameClock::Now() > now; });
    Wait(0.3f);
    Tap("hen_house");  // the panel updates twice a second, from now on never at the beginning of a second
    Until("the first egg", [&] { return SlotUtils::IsComplete(*slots[0]); });
    Tap("ButtonSkip");  // the panel still offers to skip the last second for free
    UntilAnswered();
    EXPECT_EQ(Amount("ruby"), 50);
}

TEST_F(YardTest, AnAnimalCostsWhatThePanelShowed) {
    content.SetFarm(
        {.Level = 10,
         .Consums = {{"coins", 100}},
         .Builds = {{.X = 51, .Y = -20, .Type = "hen_house", .Slots = 1}, {.X = 47, .Y = -16, .Type = "hen_house", .Slots = 4}}});
    Open();
    Tap("cell 52,-19");
    Wait(1);
    Press(PointOf("place"));
    const auto yards = BuildingUtils::GetBuildingsByType("hen_house");
    for (const Building* yard : {yards[1], yards[0]}) {
        MoveTo(OnScreen(SlotUtils::GetCenter(*yard).xy()), 0.3f);
        UntilAnswered();
    }
    Release();
    EXPECT_EQ(yards[1]->Slots.size(), 4u) << "the panel showed the price of a second hen, and a fifth one costs more";
    EXPECT_EQ(Amount("coins"), 90);
    const Vec2 place = PointOf("place");
    Tap(place), Tap(place);
    UntilAnswered();
    EXPECT_EQ(yards[0]->Slots.size(), 3u) << "the fourth hen costs more than the third";
}

TEST_F(YardTest, AnimalsAreBoughtWithoutWaitingForEachOther) {
    Open();
    Tap("hen_house");
    Wait(1);
    isCutOff = true;
    for (const int left : {85, 55}) {
        Tap("place");
        EXPECT_EQ(Amount("coins"), left);
    }
    EXPECT_EQ(Animals("hen_house"), "hh---");
    isCutOff = false;
    UntilAnswered();
    EXPECT_EQ(Animals("hen_house"), "hhhh-");
}

TEST_F(YardTest, AnimalsDoNotCoverTheMiddleOfAFieldBehindTheYard) {
    content.SetFarm({.Level = 6, .Builds = {{.X = 50, .Y = -20, .Type = "hen_house", .Slots = 1}, {51, -17, "field"}}});
    Open();
    Object& hen = The("hen_house").Animals().front()->Host();
    const Object& field = BuildingUtils::GetBuildingByType("field")->View.Host();
    const Vec2 middle = field.Get<PolygonCollider>()->WorldBox().Center();
    for (const auto& cell : The("hen_house").Cells.All()) {
        hen.SetPosition(Vec3(cell.LocalPosition));
        EXPECT_EQ(&Collider::NearestAt(middle).front()->Host(), &field) << cell.Index.x << " " << cell.Index.y;
    }
}

TEST_F(YardTest, RefusedCollectingAndFeedingIsUndone) {
    Open();
    EXPECT_EQ(Animals("cow_house"), "rrr--");
    ProjectUtils::AddConsum("egg", 42);
    Tap("cow_house");
    Tap("milk_bucket");
    Until("the reason", [] { return IsWindowOpen("DialogStorageIsFull"); });
    EXPECT_EQ(Animals("cow_house"), "rrr--");
    ProjectUtils::RemoveConsum("egg", 42);
    Player().Consums.erase("egg");
    DialogSystem::CloseAll(true);
    Tap("cow_house");
    Tap("milk_bucket");
    EXPECT_EQ(Animals("cow_house"), "hrr--") << "the cow changes at once, the milk arrives later";
    Until("the milk", [] { return Amount("milk") == 2; });

    ProjectUtils::AddConsum("feed_cow", 1);  // the server knows only of the other portions
    Wait(0.5f);
    The("cow_house").CollectSlot();
    The("cow_house").CollectSlot();
    UntilAnswered();
    Tap("cow_house");
    Sweep("feed_cow", "cow_house");
    Until("one of them hungry again", [] {
        std::string states = Animals("cow_house");
        std::sort(states.begin(), states.end());
        return states == "--hpp";
    });
    UntilAnswered();
    ProjectUtils::RemoveConsum("feed_cow", 1);
}

// A yard may have more finished slots than hens, because the tables decide how many slots it has.
TEST_F(YardTest, ASlotWithoutAHenGivesItsEggToo) {
    content.SetFarm({.Level = 6, .Builds = {{.X = 47, .Y = -16, .Type = "hen_house", .Produce = "egg", .Slots = 6}}});
    Open();
    Tap("hen_house");
    for (int egg = 0; egg < 6; ++egg) Tap("egg_basket");
    UntilAnswered();
    EXPECT_EQ(Amount("egg"), 6);
}
