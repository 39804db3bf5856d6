#include "game/core/GameFarm.h"
#include "game/core/TimeTexts.h"
#include "game/map/Building.h"
#include "game/map/BuildingView.h"
#include "game/map/ProcessPanel.h"
#include "game/map/ViewAddons.h"
#include "game/sea/LighthouseBehaviour.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "rules/Timers.h"

class LighthouseView final : public ViewAddon {
 public:
    Ref<Object> AxelerateAnchor;
    void Read(const AddonParts& parts) override { AxelerateAnchor = parts.Find("AxelerateAnchor"); }
};

template Component& AddNamed<LighthouseView>(Object&);

class PanelLighthouseProcess final : public ProcessPanel {
 public:
    void Activate(Building& lighthouse) {
        const auto* view = lighthouse.View.Get<LighthouseView>();
        OpenFor(lighthouse, view ? view->AxelerateAnchor.Get() : nullptr);
    }

 private:
    Look GetLook() const override {
        const Farm farm = MyFarm();
        const auto& arrival = farm.player.Lighthouse->Arrival;
        if (!ProjectUtils::IsInProgress(arrival, farm.now)) return {};
        return {.waits = true,
                .done = ProjectUtils::Progress(arrival, farm.now),
                .time = ProjectUtils::ParseTimeGood(ProjectUtils::GetTimeLeft(arrival, farm.now), true),
                .price = LighthouseUtils::GetSkipPrice(farm)};
    }
    void Skip() override {
        if (auto* lighthouse = _building->As<LighthouseBehaviour>()) lighthouse->Axelerate();
    }
};

void OpenLighthouseProcess(Building& lighthouse) {
    if (auto* panel = PanelSystem::Get<PanelLighthouseProcess>()) panel->Activate(lighthouse);
}

template Component& AddNamed<PanelLighthouseProcess>(Object&);
