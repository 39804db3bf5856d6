#include "base/Lookup.h"
#include "engine/ui/Templates.h"
#include "game/building/NeedCells.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/events/ResourceEvents.h"
#include "game/greenhouse/GreenhouseTexts.h"
#include "game/greenhouse/GreenhouseWindow.h"
#include "game/ui/UITooltip.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/requests/Greenhouse.h"
#include "records/static/Static.h"

namespace {

using Level = Net::Static::GreenhouseData;
using Kind = Net::Static::VegetableData;

struct Improvement {
    std::string_view id;  // of the text and the picture
    float Level::* value = nullptr;
    bool Level::* booster = nullptr;
    float Kind::* secondsPerGram = nullptr;  // the time per gram that this shortens
};
constexpr Improvement kImprovements[] = {
    {"startMaxEnergy", &Level::MaxEnergy},
    {"startRefillEnergy", &Level::RefillEnergy},
    {GreenhouseUtils::kBoosters[0], nullptr, &Level::Booster1Enabled},
    {GreenhouseUtils::kBoosters[1], nullptr, &Level::Booster2Enabled},
    {GreenhouseUtils::kBoosters[2], nullptr, &Level::Booster3Enabled},
    {GreenhouseUtils::kBoosters[3], nullptr, &Level::Booster4Enabled},
    {"startWeightBonus", &Level::StartWeightBonus},
    {"startGrowSecPerUnitOnlineBonus", &Level::StartGrowSecPerUnitOnlineBonus, nullptr, &Kind::StartGrowSecPerUnitOnline},
    {"startGrowSecPerUnitOfflineBonus", &Level::StartGrowSecPerUnitOfflineBonus, nullptr, &Kind::StartGrowSecPerUnitOffline},
};

// The vegetable that grows there; for an empty greenhouse the first one of the configuration.
const Kind& KindIn(const GreenhouseUtils::Greenhouse& greenhouse) {
    const auto& config = *Session::Config();
    const Kind* kind = greenhouse.Vegetable ? config.FindVegetable(greenhouse.Vegetable->Type) : nullptr;
    return kind ? *kind : FirstOf(config.VegetableDatas);
}

}  // namespace

// Shows what the next level brings and what it costs.
class DialogGreenhouseUpgrade final : public GreenhouseWindow {
 public:
    void Awake() override {
        OnClick("ButtonUpgrade", [this] { Upgrade(); });
    }
    void OnEnable() override {
        GreenhouseWindow::OnEnable();
        EventManager::AddListener<E_ChangeTotalConsum, &DialogGreenhouseUpgrade::OnGoods>(this, WhileShown);
    }

    void Activate(GreenhouseBehaviour& greenhouse) {
        _greenhouseBehaviour = greenhouse;
        const Farm farm = MyFarm();
        const auto* now = farm.config.FindGreenhouse(greenhouse.Greenhouse()->Level);
        const auto* next = GreenhouseUtils::NextLevel(farm.config, *greenhouse.Greenhouse());
        if (!now || !next) return;
        _level = next->Level;
        SetKey("Title", "greenhouse.upgrade.title", {{"level", std::to_string(next->Level)}});
        Need("Improvements").DestroyChildren();
        const auto& pictures = Objects::Factory::Instance();
        for (const auto& [id, value, booster, secondsPerGram] : kImprovements) {
            if (booster && next->*booster && !(now->*booster)) Add(id, pictures.GetIcon(id), {});
            const double more = value ? double(next->*value) - double(now->*value) : 0;
            if (more <= 0) continue;
            Texts::Values values{{"count", LocalizeManager::Number(more, 2)}};
            if (secondsPerGram) {
                const float seconds = KindIn(*greenhouse.Greenhouse()).*secondsPerGram;
                if (seconds - now->*value <= 1) continue;  // it grows at the highest speed already
                values["speed"] = GreenhouseUtils::GetGrowGain(seconds - now->*value, seconds - next->*value,
                                                               secondsPerGram == &Kind::StartGrowSecPerUnitOnline);
            }
            Add(id, pictures.GetVegetableIcon(id), std::move(values));
        }
        ShowNeeds(Need("Price"), next->Prices);
        ShowReady(*next);
        Open();
    }

 private:
    void Add(std::string_view id, Sprite icon, Texts::Values values) {
        Object* cell = Templates::Make("GreenhouseUpgradeElement", &Need("Improvements"));
        const std::string key = "greenhouse.upgrade.booster." + std::string(id);
        cell->Name = id;
        cell->Need<Image>("Icon").SetSprite(icon);
        cell->Get<UITooltipFull>()->Init(key, key + ".hint", values);
        cell->Need<Label>("Text").SetKey(key, std::move(values));
    }

    void ShowReady(const Level& next) { UIUtils::ShowReady(Need("ButtonUpgrade"), ProjectUtils::CheckIsCanBuy(next.Prices)); }
    void OnGoods() {
        const Level* next = MyFarm().config.FindGreenhouse(_level);
        if (!next || IsAsked(Requests::GreenhouseUpgrade::kMethod.Alone) || IsCloseProcessing()) return;  // paid already
        RefreshNeeds(Need("Price"));
        ShowReady(*next);
    }

    void Upgrade() {
        // The reply to an earlier upgrade may have come meanwhile. Then the next level has another price.
        const auto* next = GreenhouseUtils::NextLevel(MyFarm().config, *_greenhouseBehaviour->Greenhouse());
        if (!next || next->Level != _level) return Close();
        Tend(Requests::GreenhouseUpgrade{Bid()}, {}, StillOpen(this, [this] { Close(); }));
    }

    std::int64_t _level = 0;  // the one that the window offers
};

void OpenUpgrade(GreenhouseBehaviour& greenhouse) {
    if (auto* dialog = DialogSystem::Get<DialogGreenhouseUpgrade>()) dialog->Activate(greenhouse);
}

template Component& AddNamed<DialogGreenhouseUpgrade>(Object&);
