#include "game/market/RadioBehaviour.h"

#include "game/map/BuildingView.h"
#include "game/map/RegionGate.h"
#include "game/map/Windows.h"
#include "game/market/DialogRadioMarket.h"
#include "game/market/TradeUtils.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/GetterController.h"
#include "rules/Buildings.h"

// Batteries fly into it.
void RadioBehaviour::Start() { GetterController::AddDroppedItemGetter("radio", &View().Host()); }

void RadioBehaviour::Activate() {
    Windows::CloseAll();
    Deselect();
    if (!RegionGate{View().RegionId, Buildings::NeededLevel(*StaticData())}.Passes(View())) return;
    Select();
    TradeUtils::GetTrades(Alive(this, [](const SharedList<Net::Trade::Trade>& trades) {
        auto* dialog = Windows::MayOpenLate() ? DialogSystem::Get<DialogRadioMarket>() : nullptr;
        if (dialog) dialog->Activate(trades);
    }));
}
