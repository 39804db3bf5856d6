#include "game/greenhouse/GreenhouseDecorBehaviour.h"

#include "game/core/GameFarm.h"
#include "game/greenhouse/GreenhouseView.h"
#include "game/greenhouse/Greenhouses.h"
#include "game/map/BuildingView.h"
#include "records/Player.h"
#include "records/static/Static.h"
#include "rules/Greenhouse.h"

std::string GreenhouseDecorBehaviour::VegetableId() const {
    constexpr std::string_view kPrefix = "decor_";
    return StaticData() ? StaticData()->Id.substr(std::min(kPrefix.size(), StaticData()->Id.size())) : "";
}

void GreenhouseDecorBehaviour::Start() {
    auto* view = View().Get<GreenhouseView>();
    if (!view) return;
    const Farm farm = FarmOnScreen();
    const auto* kind = farm.config.FindVegetable(VegetableId());
    const auto best = farm.player.Vegetables->PersonalBest.find(VegetableId());
    const auto* stage = kind && best != farm.player.Vegetables->PersonalBest.end()
                            ? GreenhouseUtils::StageOf(*kind, double(best->second.Weight))
                            : nullptr;
    view->SetVegetableState(stage);
    if (!stage) return;
    const auto weight = double(best->second.Weight);
    view->SetParam(stage->Skin, stage->Anim, GreenhouseUtils::ScaleOf(*stage, weight), float(weight));
}

void GreenhouseDecorBehaviour::OpenRating() { OpenDecorRating(VegetableId()); }
