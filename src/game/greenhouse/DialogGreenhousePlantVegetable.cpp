#include "engine/ui/Templates.h"
#include "game/building/StorageElement.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/greenhouse/GreenhouseWindow.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/requests/Greenhouse.h"
#include "records/static/Static.h"

// The player chooses a seed to plant: one that they have, or one for their level, which is then bought.
class DialogGreenhousePlantVegetable final : public GreenhouseWindow {
 public:
    void Awake() override {
        OnClick("ButtonPlant", [this] { Plant(); });
    }

    void Activate(GreenhouseBehaviour& greenhouse) {
        _greenhouseBehaviour = greenhouse;
        _currentProduct.clear();
        Redraw();
        Open();
    }

 private:
    void Redraw() {
        const Farm farm = MyFarm();
        Object& content = Need("Seeds").Need("Content");
        content.DestroyChildren();
        for (const auto& product : farm.config.ProductDatas) {
            if (!GreenhouseUtils::IsSeed(farm.config, product.Id)) continue;
            if (product.NeedLevel > farm.player.Level && ProjectUtils::GetTotalConsumAmount(product.Id) < 1) continue;
            auto& cell = *Templates::Make("SeedCell", &content)->Get<StorageElement>();
            cell.Init(product);
            cell.Click = [this](const Net::Static::ProductData& seed, StorageElement&) { Choose(seed.Id); };
        }
        Choose(_currentProduct);
    }

    void Choose(const std::string& seed) {
        _currentProduct = seed;
        for (StorageElement* cell : Need("Seeds").Need("Content").AllInChildren<StorageElement>())
            cell->SetSelected(cell->Product()->Id == seed);
        const auto* product = ProjectUtils::GetProductDataById(seed);
        SetActive("Chosen", product);
        SetActive("Hint", !product);
        if (product) {
            SetSprite("ChosenIcon", ProjectUtils::GetIcon(*product));
            SetKey("ChosenName", "products." + seed + ".name");
        }
        Need<UIEffect>("ButtonPlant").Factor = product ? 0 : 1;
    }

    void Plant() {
        if (_currentProduct.empty() || !_greenhouseBehaviour) return;
        Tend(Requests::GreenhousePlantVegetable{Bid(), _currentProduct}, {}, StillOpen(this, [this] { Close(); }));
    }

    std::string _currentProduct;
};

void OpenPlant(GreenhouseBehaviour& greenhouse) {
    if (auto* dialog = DialogSystem::Get<DialogGreenhousePlantVegetable>()) dialog->Activate(greenhouse);
}

template Component& AddNamed<DialogGreenhousePlantVegetable>(Object&);
