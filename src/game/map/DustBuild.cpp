#include "game/map/DustBuild.h"

#include "engine/Sound.h"
#include "engine/draw/Particles.h"
#include "game/core/DataStoreManager.h"
#include "game/core/Global.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"

void DustBuild::Puff(Vec3 place, int cells) {
    const Global& global = *Global::Instance();
    if (!global.Game || !global.Game->MapContent) return;
    Object& dust = Object::Make("dustbuild", global.Game->MapContent.Get());
    dust.SetWorldPosition({place.xy(), 0});
    const float size = float(cells);
    // The dust comes out under the two front edges; the other two are behind the building.
    for (const float side : {-1.0f, 1.0f}) {
        // The slope of a cell's side in degrees, and its length in sprite pixels.
        constexpr float kSlope = 26.565f, kEdge = 71.5f;
        Object& edge = Object::Make("edge", &dust);
        edge.SetPosition(Vec2{side * IsometricUtils::kTileHeight, -IsometricUtils::kTileHeight / 2} * (size / 2));
        edge.SetTurn(side * kSlope);
        auto& cloud = edge.Add<ParticleEmitter>();
        cloud.SetStyle({.Sprites = {"ui/glow"},
                        .LifeFrom = 0.35f,
                        .LifeTo = 0.75f,
                        .Area = {size * kEdge, 8},
                        .Direction = -90,
                        .Spread = 35,
                        .SpeedFrom = 25,
                        .SpeedTo = 95,
                        .Pull = {0, 40},
                        .SizeFrom = 0.3f,
                        .SizeTo = 0.75f + 0.1f * size,
                        .FadeIn = 0.05f,
                        .FadeOut = 0.8f,
                        .Tint = {0.96f, 0.9f, 0.76f, 0.9f}});
        cloud.Run(false);
        cloud.Burst(5 + 7 * cells);
    }
    dust.GetInChildren<ParticleEmitter>()->Invoke("end", 1, [&dust] { dust.Destroy(); });
    if (DataStoreManager::Instance().Options().SoundFX && !global.Mute) Sound::Play("put");
}
