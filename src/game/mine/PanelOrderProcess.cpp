#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TimeTexts.h"
#include "game/map/Building.h"
#include "game/map/BuildingView.h"
#include "game/map/ProcessPanel.h"
#include "game/mine/Mine.h"
#include "game/mine/TunnelBehaviour.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/WindowClass.h"
#include "rules/Orders.h"
#include "rules/Timers.h"

class PanelOrderProcess final : public ProcessPanel {
 public:
    void Activate(Building& tunnel) {
        const auto* view = tunnel.View.Get<TunnelView>();
        OpenFor(tunnel, view ? view->AxelerateAnchor.Get() : nullptr);
    }

 private:
    Look GetLook() const override {
        const Farm farm = MyFarm();
        const auto order = OrderUtils::FirstOf(farm.player, _building->Type());
        if (!order || !OrderUtils::IsAway(*order, farm.now)) return {};
        return {.waits = true,
                .done = ProjectUtils::Progress(order->Recreate, farm.now),
                .time = ProjectUtils::ParseTimeGood(OrderUtils::GetTimeLeft(*order, farm.now), true),
                .price = OrderUtils::GetSkipPrice(farm, *order)};
    }
    void Skip() override {
        if (auto* tunnel = _building->As<TunnelBehaviour>()) tunnel->Axelerate();
    }
};

void OpenOrderProcess(Building& tunnel) {
    if (auto* panel = PanelSystem::Get<PanelOrderProcess>()) panel->Activate(tunnel);
}

template Component& AddNamed<PanelOrderProcess>(Object&);
