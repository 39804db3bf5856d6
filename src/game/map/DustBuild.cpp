#include "game/map/DustBuild.h"

#include "engine/Sound.h"
#include "engine/draw/Particles.h"
#include "game/core/Global.h"
#include "game/data/DataStoreManager.h"
#include "game/map/Game.h"

void DustBuild::Puff(Vec3 place, int cells) {
    const Global& global = *Global::Instance();
    if (!global.Game || !global.Game->MapContent) return;
    Object& dust = Object::Make("dustbuild", global.Game->MapContent.Get());
    dust.SetWorldPosition({place.xy(), 0});
    auto& cloud = dust.Add<ParticleEmitter>();
    const float size = float(cells);
    cloud.SetStyle({.Sprites = {"ui/glow"},
                    .LifeFrom = 0.4f, .LifeTo = 0.8f,
                    .Area = {size * 70, size * 35},
                    .Spread = 80, .SpeedFrom = 20, .SpeedTo = 60,
                    .SizeFrom = 0.25f, .SizeTo = 0.25f + 0.15f * size,
                    .FadeOut = 0.8f,
                    .Tint = {0.93f, 0.85f, 0.7f, 0.55f}});
    cloud.SetLayer(SortingLayer::Effects);
    cloud.Run(false);
    cloud.Burst(6 + 6 * cells);
    cloud.Invoke("end", 1, [&dust] { dust.Destroy(); });
    if (DataStoreManager::Instance().Options().SoundFX && !global.Mute) Sound::Play("put");
}
