#include "game/production/HarvestBurst.h"

#include "engine/draw/Particles.h"
#include "game/core/Inventory.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"

void HarvestBurst(const BuildingView& view, std::string_view product) {
    const Ref<Game> game = Game::Here();
    if (!game || !game->MapContent) return;
    Object& burst = Object::Make("harvest", game->MapContent.Get());
    // From the middle of the plants, which are half as high as the picture.
    const Vec3 middle = view.Host().WorldPosition() + (view.CenterObject + view.CenterTopObject) * 0.5f;
    burst.SetWorldPosition({middle.x, middle.y, 0});
    auto& goods = burst.Add<ParticleEmitter>();
    goods.SetStyle({.Sprites = {ProjectUtils::GetProductIconById(product)},
                    .LifeFrom = 0.4f,
                    .LifeTo = 0.6f,
                    .Area = {70, 24},
                    .Spread = 34,
                    .SpeedFrom = 170,
                    .SpeedTo = 290,
                    .Pull = {0, -760},
                    .SizeFrom = 0.24f,
                    .SizeTo = 0.3f,
                    .FadeIn = 0.02f,
                    .FadeOut = 0.3f});
    goods.Run(false);
    goods.Burst(7);
    goods.Invoke("end", 0.7f, [&burst] { burst.Destroy(); });
}
