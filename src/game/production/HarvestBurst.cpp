#include "game/production/HarvestBurst.h"

#include "game/core/Inventory.h"
#include "game/map/BuildingView.h"
#include "game/map/Celebration.h"

void HarvestBurst(const BuildingView& view, std::string_view product) {
    // From the middle of the plants, which are half as high as the picture.
    const Vec3 middle = view.Host().WorldPosition() + (view.CenterObject + view.CenterTopObject) * 0.5f;
    Celebration::Burst({middle.x, middle.y}, 7,
                       {.Sprites = {ProjectUtils::GetProductIconById(product)},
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
}
