#pragma once

#include "../tests/FarmContent.h"
#include "engine/App.h"
#include "engine/Files.h"
#include "engine/Options.h"
#include "engine/Play.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Templates.h"
#include "game/farm/StartGame.h"
#include "server/GameServer.h"

// The whole game with its server, on a farm with three hundred ripe fields and sixty workshops, all in the first region.
struct PlayedFarm : Play {
    PlayedFarm() {
        Options::Current().SkipIntro = true;
        Options::Current().Server = "127.0.0.1:" + std::to_string(server.Port());
        Files::SetDataFolder(data.Path);
        Files::SetContentFolder(ContentFolder());
        Files::Write(Files::Data("ProjectData.json"), R"({"SKey": "test"})");
        App::Open({.Offscreen = true, .Width = 1440, .Height = 810});
        Sprites::Open(BuildFolder("/sprites"));
        Templates::Open(Files::Content("templates"));
        StartGame();
        Until("farm");
    }

    static std::string Record() {
        std::string builds;
        const auto add = [&](const char* kind, std::int64_t x, std::int64_t y) {
            builds += std::string(builds.empty() ? "" : ",") + R"({"type": ")" + kind + R"(", "x": )" + std::to_string(x) +
                      R"(, "y": )" + std::to_string(y) +
                      (kind == std::string("field") ? R"(, "produce": "wheat", "secondsLeft": 0})" : "}");
        };
        for (int i = 0; i < 300; ++i) add("field", 42 + i % 20, -24 + i / 20);
        for (int i = 0; i < 60; ++i) add("mill", 20 + i % 10 * 3, -60 + i / 10 * 3);
        return R"({"name": "Ann", "level": 12, "regions": ["_0"], "custom": {"barnCapacity": 9000, "siloCapacity": 9000},
                   "consums": {"wheat": 20, "coins": 5000, "ruby": 50}, "builds": [)" +
               builds + "]}";
    }

    const FarmContent content{Record()};
    const TempFolder data;
    GameServer server{{.Content = content.Path, .Key = "test"}};
};
