#include "engine/ui/Templates.h"
#include "game/building/NeedCells.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/greenhouse/GreenhouseTexts.h"
#include "game/greenhouse/GreenhouseWindow.h"
#include "game/ui/UITooltip.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/requests/Greenhouse.h"
#include "records/static/Static.h"

namespace {

using Level = Net::Static::GreenhouseData;

struct Improvement {
    const char* id;  // its text and its picture
    float Level::* value;
};
constexpr Improvement kImprovements[] = {
    {"startMaxEnergy", &Level::MaxEnergy},
    {"startRefillEnergy", &Level::RefillEnergy},
    {"startWeightBonus", &Level::StartWeightBonus},
    {"startGrowSecPerUnitOnlineBonus", &Level::StartGrowSecPerUnitOnlineBonus},
    {"startGrowSecPerUnitOfflineBonus", &Level::StartGrowSecPerUnitOfflineBonus},
};
constexpr bool Level::* kBoosters[] = {&Level::Booster1Enabled, &Level::Booster2Enabled, &Level::Booster3Enabled,
                                       &Level::Booster4Enabled};

}  // namespace

// What the next level brings and what it costs.
class DialogGreenhouseUpgrade final : public GreenhouseWindow {
 public:
    void Awake() override {
        OnClick("ButtonUpgrade", [this] { Upgrade(); });
    }

    void Activate(GreenhouseBehaviour& greenhouse) {
        _greenhouseBehaviour = greenhouse;
        const Farm farm = MyFarm();
        const auto* now = farm.config.FindGreenhouse(greenhouse.Greenhouse()->Level);
        const auto* next = GreenhouseUtils::NextLevel(farm.config, *greenhouse.Greenhouse());
        if (!now || !next) return;
        SetKey("Title", "greenhouse.upgrade.title", {{"level", std::to_string(next->Level)}});
        Need("Improvements").DestroyChildren();
        for (const Improvement& improvement : kImprovements)
            if (const double more = double(next->*improvement.value) - double(now->*improvement.value); more > 0)
                Add(improvement.id, Objects::Factory::Instance().GetVegetableIcon(improvement.id),
                    {{"count", GreenhouseUtils::Rounded(more, 2)}});
        for (std::size_t i = 0; i < std::size(kBoosters); ++i)
            if (next->*kBoosters[i] && !(now->*kBoosters[i])) {
                const std::string id(GreenhouseUtils::kBoosters[i]);
                Add(id, Objects::Factory::Instance().GetIcon(id), {});
            }
        ShowNeeds(Need("Price"), next->Prices);
        UIUtils::ShowReady(Need("ButtonUpgrade"), ProjectUtils::CheckIsCanBuy(next->Prices));
        Open();
    }

 private:
    void Add(const std::string& id, Sprite icon, Texts::Values values) {
        Object* cell = Templates::Make("UpgradeItem", &Need("Improvements"));
        const std::string key = "greenhouse.upgrade.booster." + id;
        cell->Name = id;
        cell->Need<Image>("Icon").SetSprite(icon);
        cell->Need<Label>("Text").SetKey(key, std::move(values));
        cell->Get<UITooltipFull>()->Init(key, key + ".hint");
    }

    void Upgrade() {
        if (!GreenhouseUtils::NextLevel(MyFarm().config, *_greenhouseBehaviour->Greenhouse())) return Close();
        Tend(Requests::GreenhouseUpgrade{Bid()}, {}, Alive(this, [this] { Close(); }));
    }
};

void OpenUpgrade(GreenhouseBehaviour& greenhouse) {
    if (auto* dialog = DialogSystem::Get<DialogGreenhouseUpgrade>()) dialog->Activate(greenhouse);
}

template Component& AddNamed<DialogGreenhouseUpgrade>(Object&);
