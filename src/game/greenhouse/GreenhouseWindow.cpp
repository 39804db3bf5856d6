#include "game/greenhouse/GreenhouseWindow.h"

#include "engine/Input.h"
#include "engine/ui/Figure.h"
#include "game/adverts/AdvertisingManager.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/events/WindowEvents.h"
#include "game/greenhouse/GreenhouseTexts.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/CommonDialogs.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/WindowClass.h"
#include "rules/AdvertLimits.h"
#include "rules/Buffs.h"

void GreenhouseWindow::OnEnable() {
    EventManager::AddListener<&GreenhouseWindow::OnChangeState>(this, WhileShown);
    EventManager::AddListener<&GreenhouseWindow::OnDialogClose>(this, WhileShown);
    _second = 0;
}

void GreenhouseWindow::Update() {
    if (const std::int64_t now = GameClock::Now(); std::exchange(_second, now) != now) RedrawOneSecond();
}

void GreenhouseWindow::OnChangeState(const E_VegetablesGreenhouseChangeState& change) {
    if (change.Behaviour && (change.Behaviour->IsComplete() || change.Behaviour->IsReward())) Close();
}

// Two fingers can open a window and close the greenhouse's own one below it.
void GreenhouseWindow::OnDialogClose(const E_DialogClose& event) {
    if (event.DialogType == "DialogGreenhouse") SilentHide();
}

void GreenhouseWindow::ShowEnergy(const GreenhouseUtils::Energy& energy) {
    Need<GreenhouseButtonEnergyElement>("ButtonEnergy").Greenhouse = _greenhouseBehaviour;
    SetText("Energy", GreenhouseUtils::Whole(energy.Current));
    Need<Image>("EnergyFill").Fill.amount = energy.Max > 0 ? std::clamp(std::floor(energy.Current) / energy.Max, 0.f, 1.f) : 0;
}
void GreenhouseWindow::ShowCorruption(const GreenhouseUtils::Vegetable& vegetable) {
    SetText("CorruptionValue", GreenhouseUtils::GetCorruption(vegetable));
    Need<Image>("CorruptionFill").Fill.amount = float(vegetable.Corruption / GreenhouseUtils::kMaxCorruption);
}

void GreenhouseWindow::ShowVegetable(const GreenhouseBehaviour& greenhouse) {
    if (const auto* stage = greenhouse.VegetableLastStage(); stage && greenhouse.Vegetable())
        ShowVegetable(*stage, greenhouse.Vegetable()->Weight);
}
void GreenhouseWindow::ShowVegetable(const GreenhouseUtils::Stage& stage, double weight) {
    if (std::exchange(_shownStage, &stage) == &stage) return;
    auto& figure = Need<Figure>("Vegetable");
    figure.SetSkin(stage.Skin);
    figure.Play(stage.Anim);
    const float scale = GreenhouseUtils::GetScaleByWeight(stage, weight);
    Need("Scale").SetScale(scale + (1 - scale) * _closeness);
}

void GreenhouseWindow::Inform(const char* key) {
    if (auto* dialog = DialogSystem::Get<DialogInfo>()) dialog->Activate(key, "confirm.ok");
}
bool GreenhouseWindow::HasNoAdverts() { return BuffUtils::ExistPlayerAdsBuff(MyFarm()); }

void GreenhouseWindow::AfterAdvert(const std::string& what, std::function<void()> watched) {
    auto* adverts = AdvertisingManager::Instance();
    if (!adverts || !_greenhouseBehaviour) return;
    const auto* kind = _greenhouseBehaviour->StaticData();
    const std::string name = AnalyticsManager::GreenhouseName(*_greenhouseBehaviour->Greenhouse());
    adverts->TryShowRewardedIfReady(
        [what, kind, name](bool) {
            AnalyticsManager::Advertising(ActionGroup::gh_grow, ActionName::add_res_rw, kind, what, name);
        },
        [watched](bool earned) {
            if (earned) watched();
        });
}

// ---- energy

void GreenhouseButtonEnergyElement::OnClick() {
    if (Greenhouse) OpenEnergy(*Greenhouse);
}
void GreenhouseButtonEnergyElement::OnShortTap() {
    auto* panel = Greenhouse && Greenhouse->Greenhouse() ? PanelSystem::Get<PanelProductDescription>() : nullptr;
    if (!panel) return;
    const auto& energy = Greenhouse->Greenhouse()->Energy;
    panel->OpenWithDescription(*Host().Rect,
                               LocalizeManager::Get("greenhouse.energy.name") + " (" + GreenhouseUtils::Whole(energy.Current) +
                                   "/" + GreenhouseUtils::Whole(energy.Max) + ")",
                               LocalizeManager::Get("greenhouse.energy.hint"));
}

// ---- boosters

void GreenhouseBoosterSlotElement::InitOnCreate() {
    BaseElement::InitOnCreate();
    AnimateIconWithTooltipSetActive(false);
    Host().Need<Button>("Ads").OnClick.Listen(*this, [this] { Clicked(true); });
}

void GreenhouseBoosterSlotElement::Init(const GreenhouseUtils::Booster& booster, bool growing) {
    const auto* product = ProjectUtils::GetProductDataById(booster.Type);
    if (!product) return Host().SetActive(false);
    Host().Name = _type = booster.Type;
    _effect = booster.Effect;
    const std::int64_t stock = ProjectUtils::GetTotalConsumAmount(_type);
    const bool enabled = growing && booster.IsAvailable;
    const bool advert =
        enabled && stock <= 0 && AdvertisingManager::CanShowAdv() && !AdvertLimits::MayWatch(MyFarm(), Advert::Booster);
    Icon->SetSprite(ProjectUtils::GetIcon(*product));
    TextCount->SetText(stock);
    TextCount->Host().SetActive(enabled);
    Host().Need("Lock").SetActive(!booster.IsAvailable);
    Host().Need("Price").SetActive(enabled);
    Host().Need<Label>("EnergyNeeded").SetText(booster.EnergyNeeded);
    Host().Need("Ads").SetActive(advert);
    if (Effect) Effect->Factor = enabled ? 0 : 1;
}

// If the potion is offered for an advert, a tap starts the advert. Only a tap on the price offers the potion for rubies.
void GreenhouseBoosterSlotElement::OnClick() {
    const bool isPrice = Host().Need("Price").Rect->OnScreen().Contains(Input::MousePosition());
    Clicked(Host().Need("Ads").ActiveSelf() && !isPrice);
}
void GreenhouseBoosterSlotElement::OnShortTap() {
    const auto* product = ProjectUtils::GetProductDataById(_type);
    auto* panel = product ? PanelSystem::Get<PanelProductDescription>() : nullptr;
    if (panel) panel->OpenForBooster(*Host().Rect, *product, double(_effect));
}

template Component& AddNamed<GreenhouseBoosterSlotElement>(Object&);
template Component& AddNamed<GreenhouseButtonEnergyElement>(Object&);
