#include "game/adverts/AdvertisingManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ResourceEvents.h"
#include "game/greenhouse/GreenhouseTexts.h"
#include "game/greenhouse/GreenhouseWindow.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/WindowClass.h"
#include "records/requests/Greenhouse.h"
#include "rules/AdvertLimits.h"

// The card of a kind of water, with which the player restores the energy of a greenhouse.
class GreenhouseEnergyElement final : public BaseElement {
 public:
    std::function<void(bool isAds)> Clicked;

    void Init(const std::string& water, bool forAdvert) {
        const auto* product = ProjectUtils::GetProductDataById(_water = water);
        Host().SetActive(product);
        if (!product) return;
        const std::int64_t stock = ProjectUtils::GetTotalConsumAmount(water);
        Host().Name = water;
        Icon->SetSprite(ProjectUtils::GetIcon(*product));
        TextCount->SetText(std::to_string(stock) + "/1");
        TextCount->SetColors(stock < 1 ? "amountBad" : "amount");
        Host().Need<Label>("Gives").SetText("+" + std::to_string(GreenhouseUtils::EnergyIn(MyFarm(), water)));
        Host().Need("Ads").SetActive(forAdvert);
    }
    void OnClick() override { Clicked(false); }
    void OnShortTap() override {
        const auto* product = ProjectUtils::GetProductDataById(_water);
        auto* panel = product ? PanelSystem::Get<PanelProductDescription>() : nullptr;
        if (panel) panel->OpenWithDescription(*Host().Rect, *product);
    }

 protected:
    void InitOnCreate() override {
        BaseElement::InitOnCreate();
        Host().Need<Button>("Ads").OnClick.Listen(*this, [this] { Clicked(true); });
    }

 private:
    std::string _water;
};

class DialogGreenhouseEnergy final : public GreenhouseWindow {
 public:
    void Awake() override {
        for (const std::string_view water : GreenhouseUtils::kWaterPacks) {
            auto& cell = *Templates::Make("GreenhouseWater", &Need("Waters"))->Get<GreenhouseEnergyElement>();
            cell.Clicked = [this, water = std::string(water)](bool isAds) { Buy(water, isAds); };
            _cells.push_back(&cell);
        }
    }
    void OnEnable() override {
        GreenhouseWindow::OnEnable();
        EventManager::AddListener<E_ChangeTotalConsum, &DialogGreenhouseEnergy::RedrawOneSecond>(this, WhileShown);
    }

    void Activate(GreenhouseBehaviour& greenhouse) {
        if (!greenhouse.Vegetable()) return;
        _greenhouseBehaviour = greenhouse;
        RedrawOneSecond();
        Open();
    }

 protected:
    void RedrawOneSecond() override {
        if (!_greenhouseBehaviour) return;
        const auto& energy = _greenhouseBehaviour->Greenhouse()->Energy;
        ShowEnergy(energy);
        const bool full = std::floor(energy.Current) >= energy.Max;
        SetText("Regen", full ? "" : GreenhouseUtils::GetEnergyRegen(energy));
        for (std::size_t i = 0; i < _cells.size(); ++i) {
            const std::string water(GreenhouseUtils::kWaterPacks[i]);
            _cells[i]->Init(water, water == GreenhouseUtils::kWaterForAdvert && OffersAdvert());
        }
    }

 private:
    // A bucket is offered for an advert if less than half of the energy is left and the player has no barrel.
    bool OffersAdvert() const {
        const auto& energy = _greenhouseBehaviour->Greenhouse()->Energy;
        return energy.Max > 0 && energy.Current < energy.Max / 2 && ProjectUtils::GetTotalConsumAmount("barrel_water") < 1 &&
               AdvertisingManager::CanShowAdv() && !AdvertLimits::MayWatch(MyFarm(), Advert::Energy);
    }

    void Buy(const std::string& water, bool isAds) {
        const Callback<> refill = Alive(this, [this, water, isAds] {
            Tend(Requests::GreenhouseRefillEnergy{Bid(), water, isAds}, {},
                 Alive(this, [this, water](const Outcome* outcome) { Refilled(water, outcome); }));
        });
        isAds ? AfterAdvert(water, refill) : refill();
    }

    void Refilled(const std::string& water, const Outcome* outcome) {
        RedrawOneSecond();
        if (!outcome || !_greenhouseBehaviour) return;
        UIUtils::PlayOneShot("water");
        const std::int64_t energy = GreenhouseUtils::EnergyIn(MyFarm(), water);
        if (water == GreenhouseUtils::kWaterPacks[0]) _greenhouseBehaviour->AddWaterConsumForAnalytics();
        EventManager::TriggerEvent(E_VegetablesGreenhouseRefillEnergy{std::int32_t(energy)});
    }

    std::vector<GreenhouseEnergyElement*> _cells;
};

void OpenEnergy(GreenhouseBehaviour& greenhouse) {
    if (auto* dialog = DialogSystem::Get<DialogGreenhouseEnergy>()) dialog->Activate(greenhouse);
}

template Component& AddNamed<DialogGreenhouseEnergy>(Object&);
template Component& AddNamed<GreenhouseEnergyElement>(Object&);
