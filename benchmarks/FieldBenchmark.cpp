#include <time.h>

#include <algorithm>

#include "../tests/FarmContent.h"
#include "Figure.h"
#include "engine/App.h"
#include "engine/Files.h"
#include "engine/Options.h"
#include "engine/Play.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Templates.h"
#include "game/farm/StartGame.h"
#include "game/map/BuildingUtils.h"
#include "server/GameServer.h"

namespace {

// Three hundred ripe fields and sixty workshops, all in the first region.
std::string BigFarm() {
    std::string builds;
    const auto add = [&](const char* kind, std::int64_t x, std::int64_t y) {
        builds += std::string(builds.empty() ? "" : ",") + R"({"type": ")" + kind + R"(", "x": )" + std::to_string(x) +
                  R"(, "y": )" + std::to_string(y) +
                  (kind == std::string("field") ? R"(, "produce": "wheat", "secondsLeft": 0})" : "}");
    };
    for (int i = 0; i < 300; ++i) add("field", 42 + i % 20, -24 + i / 20);
    for (int i = 0; i < 60; ++i) add("mill", 20 + i % 10 * 3, -60 + i / 10 * 3);
    return R"({"name": "Ann", "level": 12, "regions": ["_0"], "custom": {"barnCapacity": 9000, "siloCapacity": 9000},
               "consums": {"wheat": 20}, "builds": [)" +
           builds + "]}";
}

double ThreadSeconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

Figure sweep{"slowest frame while a sickle sweeps 50 of 300 fields / 20 ms", 1, [] {
                 const FarmContent content(BigFarm());
                 const TempFolder data;
                 GameServer server({.Content = content.Path, .Key = "test"});
                 Options::Current().SkipIntro = true;
                 Options::Current().Server = "127.0.0.1:" + std::to_string(server.Port());
                 Files::SetDataFolder(data.Path);
                 Files::SetContentFolder(ContentFolder());
                 Files::Write(Files::Data("ProjectData.json"), R"({"SKey": "test"})");
                 App::Open({.Offscreen = true, .Width = 1440, .Height = 810});
                 Sprites::Open(BuildFolder("/sprites"));
                 Templates::Open(Files::Content("templates"));
                 StartGame();
                 Play play;
                 play.Until("farm");
                 play.Tap("cell 50,-18");
                 play.Wait(1);
                 play.Press(play.PointOf("sickle"));
                 // Row by row, as a finger does it.
                 double slowest = 0;
                 int ripe = 300;
                 for (int row = 0; ripe > 250; ++row) {
                     const Vec2 from{200, 250 + 60 * float(row)}, to{1240, 250 + 60 * float(row)};
                     for (int frame = 0; frame <= 40; ++frame) {
                         const float share = row % 2 ? 1 - float(frame) / 40 : float(frame) / 40;
                         const double start = ThreadSeconds();
                         play.MoveTo(from + (to - from) * share, 0);
                         slowest = std::max(slowest, ThreadSeconds() - start);
                     }
                     ripe = 0;
                     for (Building* field : BuildingUtils::GetBuildingsByType("field"))
                         ripe += !field->FirstSlot()->NetworkWait && !field->FirstSlot()->Pid.empty();
                 }
                 play.Release();
                 return slowest / 0.02;
             }};

}  // namespace
