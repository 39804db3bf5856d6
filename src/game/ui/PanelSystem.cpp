#include "game/ui/PanelSystem.h"

#include <algorithm>

template class Sceneton<PanelSystem>;

void PanelSystem::Awake() {
    WindowSystemOf::Awake();
    MakeContainers("Panels", CanvasOrder::kPanels, CanvasOrder::kPanelsTop);
}

int PanelSystem::CountOpened() const {
    return int(std::count_if(_showed.begin(), _showed.end(), [](auto& window) { return window && window->Host().ActiveSelf(); }));
}
