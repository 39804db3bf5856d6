#include <cstdlib>
#include <random>

#include "FarmContent.h"
#include "PlayedTest.h"
#include "engine/Files.h"
#include "engine/Touchables.h"
#include "game/map/BuildingUtils.h"
#include "game/map/Game.h"
#include "game/ui/DialogSystem.h"

namespace {

// A farm on which a lot can be done.
constexpr const char* kFarm =
    R"({"name": "Ann", "level": 14, "regions": ["_0", "_1"], "customNow": ["autoGrassTimer", "giftTimer"],
    "custom": {"barnCapacity": 50, "barnLevel": 1, "siloCapacity": 50, "siloLevel": 1, "barnFilled": 27, "siloFilled": 9},
    "consums": {"xp": 900, "coins": 12345, "ruby": 2500, "wheat": 9, "egg": 5, "milk": 3, "sugar": 2, "nail": 4, "plank": 4, "brick": 2, "bolt": 2,
        "paint": 1, "axe": 3, "golden_key": 1, "fertilizer_tree": 2, "white_fence": 2, "produce_speedup_ticket": 2},
    "builds": [{"type": "mill", "x": 46, "y": -18, "slots": 3, "produce": "sugar", "secondsLeft": 0}, {"type": "bakery", "x": 51, "y": -18, "slots": 2},
        {"type": "barn", "x": 52, "y": -12}, {"type": "silo_repair", "x": 57, "y": -12}, {"type": "bot_store_repair", "x": 56, "y": -18},
        {"type": "field", "x": 52, "y": -22}, {"type": "field", "x": 53, "y": -22, "produce": "wheat", "secondsLeft": 0},
        {"type": "field", "x": 54, "y": -22, "produce": "wheat", "secondsLeft": 30}, {"type": "hen_house", "x": 57, "y": -22, "slots": 2},
        {"type": "buildsite_2", "x": 46, "y": -13, "produce": "juice_press", "secondsLeft": 0},
        {"type": "buildsite_2", "x": 46, "y": -22, "produce": "bakery", "secondsLeft": 100}, {"type": "apple_tree", "x": 57, "y": -16},
        {"type": "small_tree_1", "x": 50, "y": -22}, {"type": "bush_1", "x": 49, "y": -15}, {"type": "small_stone_1", "x": 55, "y": -20},
        {"type": "bronze_chest", "x": 55, "y": -16, "produce": "bronze_chest", "secondsLeft": 0}]})";

// Whatever a finger could touch now, as far as it doesn't end the game.
std::vector<Vec2> Places() {
    std::vector<Vec2> places;
    for (const Touchable& one : Touchables::All())
        if (one.Button && one.Reachable && !one.Name.ends_with("/ButtonExit"))
            places.push_back({one.Point.x, float(App::Height()) - one.Point.y});
    return places;
}

int Setting(const char* name, int usual) {
    const char* told = std::getenv(name);
    return told ? std::atoi(told) : usual;
}

}  // namespace

// A child plays with everything it sees, and the game and the server still agree. SEED=7 lets another child play, TOUCHES=5000 a
// longer one, LATE=1 on a farm that has everything.
TEST_F(PlayedTest, WhoTouchesEverythingBreaksNothing) {
    const int touches = Setting("TOUCHES", 300);
    std::mt19937 dice(unsigned(Setting("SEED", 1)));
    const auto below = [&](std::size_t n) { return std::size_t(dice() % n); };

    const FarmContent content{Setting("LATE", 0) ? *Files::Read(Files::Content("starts/late.json")) : std::string(kFarm)};
    OpenServer(0, content.Path);
    EnterFarm();
    for (int i = 0; i < touches; ++i) {
        Wait(0.05f * float(below(20)));
        const Dialog* question = DialogSystem::Get("DialogConfirm");
        if (!question) {  // on the way to a friend, or home
            Wait(1);
            continue;
        }
        if (!question->IsClose()) {
            Wait(0.5f);
            if (DialogSystem::IsOpen("DialogConfirm")) Tap("ButtonNo");  // "Leave the farm?"
            continue;
        }
        const std::vector<Vec2> places = Places();
        if (places.empty()) continue;
        const Vec2 place = places[below(places.size())];
        switch (below(10)) {
            case 0: Key("Escape"); break;
            case 1: Tap(place), Tap(place); break;
            case 2: Hold(place, 0.9f); break;
            case 3: Drag(place, places[below(places.size())], 0.3f); break;
            default: Tap(place);
        }
    }

    Until("the last answer", [] { return RequestManager::Instance()->IsIdle(); });
    Wait(3);
    DialogSystem::CloseAll(true);  // somebody calls
    Wait(1);
    if (Global::Instance()->IsFriendFarm) {
        Tap("ButtonHome");
        Until("the own farm", [&] { return !Global::Instance()->IsFriendFarm && Sees("ButtonShop"); });
        Wait(2);
    }
    const Global& global = *Global::Instance();
    for (const auto* waiting : {&global.Waitable_IncomingConsums, &global.Waitable_OutgoingConsums})
        for (const auto& [type, amount] : *waiting) EXPECT_EQ(amount, 0) << type << " is still promised";
    for (const auto& [kind, amount] : global.Waitable_Buildings) EXPECT_EQ(amount, 0) << kind << " is still awaited";
    EXPECT_FALSE(global.Game->DropBuildingNetworkWait);
    for (const auto& build : Player().Builds) {
        const Building* building = BuildingUtils::GetBuildingById(build->Id);
        ASSERT_TRUE(building) << build->Type;
        EXPECT_FALSE(building->IsRemoveNow || building->IsBlockMove) << build->Type << " is stuck";
    }
    for (const auto& slot : Player().Slots) EXPECT_FALSE(slot->NetworkWait) << slot->Pid << " is stuck";
}
