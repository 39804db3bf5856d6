#include "FarmContent.h"
#include "engine/Files.h"
#include "played/CuriousChild.h"
#include "played/OtherTables.h"

namespace {

// A farm on which a lot can be done.
const NewPlayer kFarm{.Level = 14,
                      .Consums = {{"xp", 900},
                                  {"coins", 12345},
                                  {"ruby", 2500},
                                  {"wheat", 9},
                                  {"egg", 5},
                                  {"milk", 3},
                                  {"sugar", 2},
                                  {"nail", 4},
                                  {"plank", 4},
                                  {"brick", 2},
                                  {"bolt", 2},
                                  {"paint", 1},
                                  {"axe", 3},
                                  {"golden_key", 1},
                                  {"fertilizer_tree", 2},
                                  {"white_fence", 2},
                                  {"produce_speedup_ticket", 2}},
                      .Custom = {{"barnLevel", 1}, {"siloLevel", 1}, {"barnFilled", 27}, {"siloFilled", 9}},
                      .Regions = {"_0", "_1"},
                      .Builds = {{.X = 46, .Y = -18, .Type = "mill", .Produce = "sugar", .Slots = 3},
                                 {.X = 51, .Y = -18, .Type = "bakery", .Slots = 2},
                                 {52, -12, "barn"},
                                 {57, -12, "silo_repair"},
                                 {56, -18, "bot_store_repair"},
                                 {52, -22, "field"},
                                 {53, -22, "field", "wheat", 0},
                                 {54, -22, "field", "wheat", 30},
                                 {.X = 57, .Y = -22, .Type = "hen_house", .Slots = 2},
                                 {46, -13, "buildsite_2", "juice_press", 0},
                                 {46, -22, "buildsite_2", "bakery", 100},
                                 {57, -16, "apple_tree"},
                                 {50, -22, "small_tree_1"},
                                 {49, -15, "bush_1"},
                                 {55, -20, "small_stone_1"},
                                 {55, -16, "bronze_chest", "bronze_chest", 0},
                                 {46, 3, "pier"},
                                 {56, 3, "submarine_pier"},
                                 {78, 12, "lighthouse"}}};

}  // namespace

// At the end the game and the server must agree. TOUCHES=5000 lets the child play longer, LATE=1 gives it a farm with
// everything on it, LOSES=10 loses each tenth answer, and TABLES=1 draws other configuration tables.
TEST_F(CuriousChild, TouchesEverythingAndBreaksNothing) {
    FarmContent content = Setting("LATE", 0) ? FarmContent(*Files::Read(Files::Content("starts/late.json"))) : FarmContent(kFarm);
    OtherTables tables(content);
    if (Setting("TABLES", 0)) tables.Draw(Setting("SEED", 1));
    OpenServer(0, content.Path);
    EnterFarm();
    losesOneOf = unsigned(Setting("LOSES", 0));
    for (int touches = Setting("TOUCHES", 300); touches > 0; --touches) Touch();
    Rest();
}
