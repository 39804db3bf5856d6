#include "FarmContent.h"
#include "PlayedTest.h"
#include "game/AnalyticsTest.h"
#include "game/map/Windows.h"
#include "game/ui/DialogSystem.h"

// If something is missing for an action, the player can buy it, and the action goes on. The analytics report both.
TEST_F(PlayedTest, MissingGoodsAreBoughtAndTheActionGoesOn) {
    FarmContent content({.Level = 12,
                         .Consums = {{"ruby", 900}, {"coins", 900}},
                         .Custom = {{"barnCapacity", 500}, {"siloCapacity", 500}},
                         .Builds = {{48, -15, "bush_1"},
                                    {.X = 50, .Y = -15, .Type = "bronze_chest", .Slots = 1},
                                    {.X = 46, .Y = -20, .Type = "hen_house", .Slots = 2},
                                    {.X = 46, .Y = -15, .Type = "field", .Produce = "wheat", .SecondsLeft = 900, .Slots = 1}}});
    OpenServer(0, content.Path);
    EnterFarm();
    struct Case {
        const char *what, *tool;
        std::vector<std::string> told;
    };
    const Case kCases[] = {
        {"cell 48,-15",
         "axe",
         {"spent] [Action group = area] [Action name = add res] [Object name = bush_1]",
          "get] [Action group = area] [Action name = add res] [Object name = bush_1]",
          "spent] [Action group = area] [Action name = area clean] [Object name = bush_1]"}},
        {"bronze_chest",
         "golden_key",
         {"[Action name = add res] [Object name = bronze] [Additional type = area] [Diamonds = 5]",
          "[Action name = chest key] [Object name = bronze]"}},
        {"hen_house", "feed_chicken", {"[Action name = add res] [Object name = hen_house]"}},
        {"field",
         "fertilizer_crop",
         {"[Action name = add res] [Object name = field] [Detail 3 = wheat]",
          "[Action name = produce double harvest] [Object name = field] [Detail 1 = wheat]"}},
    };
    for (const Case& one : kCases) {
        SCOPED_TRACE(one.what);
        AnalyticsTest::Told();
        Tap(one.what);
        Tap(one.tool);
        Wait(1);
        Tap("DialogBuyItem/BtnRuby");
        Until("the window to close", [] { return !DialogSystem::IsOpen("DialogBuyItem"); });
        UntilAnswered();
        const std::string told = AnalyticsTest::Told({"analytics"});
        for (const std::string& once : one.told)
            EXPECT_TRUE(told.find(once) != told.npos && told.find(once) == told.rfind(once)) << once << " in\n" << told;
        Windows::CloseAll();
        Wait(1);
    }
}
