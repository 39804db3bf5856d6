#pragma once

#include "base/Paths.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "engine/draw/Sprite.h"
#include "game/core/Global.h"
#include "game/farm/FarmScene.h"
#include "records/Player.h"
#include "records/static/Static.h"
#include "server/Content.h"

inline constexpr std::int64_t kNow = 1700000000;

// A new game on the real content, without a server. What the farm is to have goes onto the player's record, then ShowFarm builds
// it.
inline Net::AuthResponse::Player& NewPlayer() {
    World::Clear();
    ProgramRun::BeginAnew();
    static const Server::Content content(ContentFolder());
    Files::SetContentFolder(ContentFolder());
    Sprites::Open(BuildFolder("/sprites"));
    Global& global = *Global::Instance();
    global.Static = Net::Static::Load(content.Of({}).Text());
    global.localUser.id = "benchmark";
    global.FullData = std::make_shared<Net::AuthResponse::AuthResponse>();
    global.FullData->Player = global.MyProfile = std::make_shared<Net::AuthResponse::Player>();
    global.SetupMyTime(kNow);
    global.SetupUpdateTime(kNow, false);
    global.MyProfile->Level = 40;
    return *global.MyProfile;
}

inline void ShowFarm() {
    World::ClearScene();
    BuildFarmScene();
    World::Frame(0.02f);
}
