#include <cmath>

#include "PlayedTest.h"
#include "base/Clock.h"
#include "base/Json.h"
#include "engine/draw/Camera.h"
#include "game/core/Global.h"
#include "game/core/Stage.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "game/ui/DialogSystem.h"

namespace {

// Plays like a new player until they own the second piece of land, with nothing but what the game gives them.
struct FirstEvening : PlayedTest {
    static bool Has(std::string_view kind) { return BuildingUtils::GetBuildingByType(kind) != nullptr; }
    static bool IsFree(std::int64_t x, std::int64_t y) { return Game::Here()->Map->CanBuildHere(CoordUtils::DataToGrid(x, y)); }

    // Waits for all answers and flying goods, and closes the windows of new levels and offers.
    void Rest(float seconds = 0.5f) {
        Wait(seconds);
        UntilAnswered();
        Until("everything to land", [] {
            return Global::Instance()->AnimatedConsumTimeouts.empty() && Stage::IsFree() && !Game::Here()->NewLevelWaits;
        });
        Wait(0.5f);
        while (DialogSystem::IsOpen("DialogNewLevel") || DialogSystem::IsOpen("DialogSale")) {
            Tap(DialogSystem::IsOpen("DialogNewLevel") ? "ButtonTake" : "ButtonClose");
            Wait(3);
            if (Player().Level == 3) Tap("ButtonGetReward"), Wait(5);  // of the calendar, which begins with this level
        }
    }
    // Lets the time of the game and the server pass about fifty times as fast: a second in each frame.
    void Hurry(int seconds) {
        for (; seconds > 0; --seconds) AdvanceClock(0.98), Frames(1);
        Rest();
    }
    // Drags the map until the thing is in sight.
    void Find(const char* name, Vec2 from, Vec2 to) {
        for (int pulls = 0; pulls < 5 && !CanTouch(name); ++pulls) Drag(from, to), Wait(1);
    }

    void Sweep(const char* tool) {
        Tap("cell 52,-16");
        Press(PointOf(tool));
        for (const char* cell : {"cell 52,-16", "cell 54,-16", "cell 54,-17", "cell 52,-17"}) MoveTo(PointOf(cell), 0.3f);
        Release();
        Rest();
    }
    void Use(const char* tool, const std::string& on, const std::function<bool()>& done) {
        Tap(on);
        Tap(std::string("PanelActions/") + tool);
        Until(on, done);
        Rest();
    }
    // Clears all that can be seen, as long as there are tools.
    void ClearAll(std::string_view kind, const char* tool) {
        for (const Ref<Building> building : BuildingUtils::GetBuildingsByType(kind)) {
            const std::string name = building->Type() + "#" + std::to_string(building->Id());
            if (Amount(tool) > 0 && CanTouch(name)) Use(tool, name, [&] { return !building; });
        }
    }
    // Drags the map until the thing is near the middle of the screen.
    void LookAt(const Building& thing, const std::string& name) {
        for (int pulls = 0; pulls < 8 && !CanTouch(name); ++pulls) {
            const Vec2 at = Game::Here()->CamController->Eye().ToScreen(thing.View.Host().WorldPosition().xy());
            const Vec2 way{std::clamp(720 - at.x, -500.f, 500.f), std::clamp(at.y - 405, -260.f, 260.f)};
            Drag(Vec2{720, 405} - way * 0.5f, Vec2{720, 405} + way * 0.5f);
            Wait(1);
        }
    }
    // Opens all chests of the own land, with lock-picks if there is no key.
    void OpenChests() {
        for (const Ref<Building> chest : BuildingUtils::GetBuildingsByType("bronze_chest")) {
            if (!chest->FirstSlot()) continue;  // on land that isn't bought yet
            const std::string name = chest->Type() + "#" + std::to_string(chest->Id());
            LookAt(*chest, name);
            Tap(name);
            const bool hasKey = Amount("golden_key") > 0;
            Tap(hasKey ? "PanelActions/golden_key" : "PanelActions/unlock");
            if (!hasKey) {
                Rest();
                Hurry(16 * 60);
                Tap(name);
            }
            Until(name, [&] { return !chest; });
            Rest();
        }
    }
    // Makes room for all the sugar that a level takes.
    void BuyRoomInTheBarn() {
        Play::Find("barn");
        Tap("barn");
        const std::string before = TextOf("DialogStorage/Capacity");
        Tap("DialogStorage/ButtonUpgrade");
        Tap("DialogStorageExtend/ButtonUpgrade");
        Wait(1);
        Tap("DialogBuyItem/BtnRuby");
        Until("the room", [&] { return Sees("DialogStorage/Capacity") && TextOf("DialogStorage/Capacity") != before; });
        Tap("DialogStorage/ButtonClose");
        Rest();
    }
    // Plants sugar cane on six fields and makes sugar of it, until the level is reached.
    void WorkUntilLevel(std::int64_t level) {
        for (int round = 0; Player().Level < level; ++round) {
            ASSERT_LT(round, 30) << "too many rounds for one level";
            Sweep("sickle");
            Sweep("sugarcane");
            for (int taps = 0; taps < 5 && !CanTouch("PanelActions/sugar"); ++taps)
                Tap("mill"), Rest();  // the first taps collect what is ready
            Tap("PanelActions/sugar");
            Tap("PanelActions/sugar");
            Key("Escape");  // closes the mill
            Hurry(120);     // until both portions are done, or the cane fills the silo
        }
    }
};

}  // namespace

TEST_F(FirstEvening, LeadsFromTheFirstLoginToTheSecondPieceOfLand) {
    // Begins at noon: at midnight the calendar would open in the middle of something.
    constexpr double kDay = 86400;
    AdvanceClock(1.5 * kDay - std::fmod(UtcSeconds(), kDay));
    EnterFarm();
    Rest(2);
    Sweep("sickle");
    Sweep("sugarcane");
    Use("brush", "barn_repair", [] { return Has("barn"); });
    Use("brush", "silo_repair", [] { return Has("silo"); });
    EXPECT_EQ(Player().Level, 2) << "the next steps of the guide need it";

    Tap("ButtonShop");
    Tap("TabBuildings");
    Tap("mill/BuyButton");
    Until("the mill on the finger", [] { return bool(Game::Here()->MovedBuilding); });
    Wait(1);
    Tap("cell 57,-18");
    Tap("ButtonOK");
    Until("its site", [] { return Has("buildsite_3"); });
    Rest(2);
    ClearAll("bush_1", "axe");
    Hurry(60);
    Tap("buildsite_3");
    Until("the mill", [] { return Has("mill"); });
    Rest(2);

    WorkUntilLevel(3);
    ClearAll("small_tree_1", "saw");
    ClearAll("small_stone_1", "pickaxe");
    EXPECT_EQ(BuildingUtils::GetBuildingsByType("bronze_chest").size(), 4u) << "two of them were under stones";
    Find("pier_repair", {1000, 250}, {600, 500});
    Tap("pier_repair");
    Tap("ButtonRepair");
    Until("the pier", [] { return Has("pier"); });
    Rest();

    Find("cell 42,-16", {600, 500}, {1000, 250});
    Tap("cell 42,-16");
    Wait(1);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogBuyRegion"));
    const BuildingView* sign = Game::Here()->Map->ViewAt(CoordUtils::DataToGrid(42, -16));
    EXPECT_TRUE(sign->Host().GetInChildren<InfoText>()->Host().Active())
        << "it shows the level from which the land can be bought";
    BuyRoomInTheBarn();
    WorkUntilLevel(4);

    OpenChests();
    for (const char* paper : {"map_piece", "stake", "deed"}) EXPECT_GT(Amount(paper), 0) << paper;
    const std::int64_t rubies = Amount("ruby");
    Find("cell 42,-16", {600, 500}, {1000, 250});
    Tap("cell 42,-16");
    Tap("ButtonBuyBoth");
    Until("the new land", [] { return IsFree(32, -14); });
    Rest();
    EXPECT_EQ(Amount("ruby"), rubies) << "no rubies were needed, because the papers came from chests";
    EXPECT_EQ(Player().Regions, (std::vector<std::string>{"_0", "_1"}));
    ExpectTheServerAgrees();

    const std::string farm = ToJson(Player().Builds);
    Reopen();
    Until("farm");
    EXPECT_EQ(ToJson(Player().Builds), farm);
    EXPECT_TRUE(IsFree(32, -14));
}
