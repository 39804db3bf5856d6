#pragma once

#include "GameTest.h"
#include "base/Paths.h"
#include "engine/App.h"
#include "engine/Moments.h"
#include "engine/Options.h"
#include "engine/Play.h"
#include "engine/draw/MapPointer.h"
#include "engine/draw/Sprite.h"
#include "game/core/Global.h"
#include "game/farm/FarmScene.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "records/Player.h"
#include "server/Content.h"

// A farm without a server: put what it needs into `player`, then Open.
class FarmTest : public GameTest {
 protected:
    FarmTest() {
        static const auto config = Net::Static::Load(Server::Content(ContentFolder()).Of({}).Text());
        App::Open({.Offscreen = true, .Width = 1440, .Height = 810});
        Sprites::Open(BuildFolder("/sprites"));
        MapPointer::Clear();
        Global& global = *Global::Instance();
        global.localUser.id = "test";
        global.Static = config;
        global.FullData = std::make_shared<Net::AuthResponse::AuthResponse>();
        global.FullData->Player = global.MyProfile;
        global.SetupMyTime(kNow);
        global.SetupUpdateTime(kNow, false);
        player.Level = 30;
        player.Custom["barnCapacity"] = player.Custom["siloCapacity"] = RawJson::Of(std::int64_t{50});
        player.Regions = {"_0"};
    }

    Net::AuthResponse::Build& Add(const std::string& kind, std::int64_t x, std::int64_t y) {
        auto build = std::make_shared<Net::AuthResponse::Build>();
        build->X = x, build->Y = y, build->Type = kind, build->Id = ++player.Service.IndexId;
        player.Builds.push_back(build);
        return *build;
    }
    ~FarmTest() override {
        World::Clear();
        App::Close();
        Moments::Clear();
    }
    void Open() {
        World::ClearScene();
        Options::Current().SkipIntro = true;  // no guide and no story
        BuildFarmScene();
        play.Frames(1);
    }

    static Game& TheGame() { return *Game::Here(); }
    static MapGrid& Map() { return *TheGame().Map; }
    static MainCameraController& Cam() { return *TheGame().CamController; }
    BuildingView& ViewOf(const Net::AuthResponse::Build& build) { return BuildingUtils::GetBuildingById(build.Id)->View; }

    static constexpr std::int64_t kNow = 1700000000;
    Play play;  // simulates the player's input
    Net::AuthResponse::Player& player = *(Global::Instance()->MyProfile = std::make_shared<Net::AuthResponse::Player>());
};
