#include "game/greenhouse/GreenhouseView.h"

#include <cmath>
#include <utility>

#include "engine/draw/Renderer.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/greenhouse/GreenhouseTexts.h"
#include "game/map/BuildingView.h"
#include "game/map/SignPlace.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Static.h"
#include "rules/Greenhouse.h"

void GreenhouseView::Read(const AddonParts& parts) {
    _vegetable = parts.Find("vegetable");
    _weight = parts.Text("weight");
}
void GreenhouseView::Awake() {
    if (_weight) {
        SignPlace& place = _weight->Host().Add<SignPlace>();
        place.Fixed = true;
        place.Size = [this] { return _weight->Layout().UsedSize() / kSpritePixels; };
        _weight->SetText("");
    }
    SetVegetableState(false);
    LocalizeManager::Instance().OnLanguageChange.Listen(*this, [this](ELanguage) { ShowWeight(); });
}
std::string GreenhouseView::VegetableId() const {
    constexpr std::string_view kPrefix = "decor_";
    const std::string& stand = MainView().Kind();
    return stand.starts_with(kPrefix) ? stand.substr(kPrefix.size()) : "";
}
void GreenhouseView::ShowBest() {
    const Farm farm = FarmOnScreen();
    const auto& records = farm.player.Vegetables->PersonalBest;
    const auto best = records.find(VegetableId());
    const auto* kind = farm.config.FindVegetable(VegetableId());
    const auto weight = best == records.end() ? 0 : double(best->second.Weight);
    const auto* stage = kind && weight > 0 ? GreenhouseUtils::StageOf(*kind, weight) : nullptr;
    SetVegetableState(stage);
    if (stage) SetParam(stage->Skin, stage->Anim, GreenhouseUtils::GetScaleByWeight(*stage, weight), float(weight));
}
// A stand that the player is still placing has no behaviour yet, so the view fills itself.
void GreenhouseView::AfterInit() {
    if (MainView().Id() == Building::kOnCursor) ShowBest();
}
void GreenhouseView::SetVegetableState(bool active) {
    if (_vegetable) _vegetable->SetActive(active);
    if (!active) SetWeight(0);
}
void GreenhouseView::SetParam(std::string_view skin, std::string_view anim, float scale, float weight) {
    MainView().SetSkeletonSkin(skin);
    MainView().SetSkeletonPlayAnimation(anim, true);
    if (_vegetable) _vegetable->SetScale(scale);
    SetWeight(weight);
}
void GreenhouseView::SetWeight(float weight) {
    if (std::exchange(_weightCount, std::floor(weight)) != std::floor(weight)) ShowWeight();
}
void GreenhouseView::ShowWeight() {
    if (_weight) _weight->SetText(_weightCount > 0 ? GreenhouseUtils::ParseWeight(double(_weightCount)) : "");
}

template Component& AddNamed<GreenhouseView>(Object&);
