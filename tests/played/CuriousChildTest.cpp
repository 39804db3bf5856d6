#include "FarmContent.h"
#include "engine/Files.h"
#include "played/CuriousChild.h"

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

}  // namespace

// The game and the server still agree. TOUCHES=5000 lets the child play longer, LATE=1 on a farm that has
// everything, LOSES=10 on a line that loses each tenth answer.
TEST_F(CuriousChild, WhoTouchesEverythingBreaksNothing) {
    const FarmContent content{Setting("LATE", 0) ? *Files::Read(Files::Content("starts/late.json")) : std::string(kFarm)};
    OpenServer(0, content.Path);
    EnterFarm();
    losesOneOf = unsigned(Setting("LOSES", 0));
    for (int touches = Setting("TOUCHES", 300); touches > 0; --touches) Touch();
    Rest();
}
