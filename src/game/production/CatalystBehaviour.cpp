#include "game/production/CatalystBehaviour.h"

#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/events/ProductionEvents.h"
#include "game/map/Windows.h"
#include "records/Player.h"

void CatalystBehaviour::Start() {
    EventManager::AddListener<E_CatalystUpdate, &CatalystBehaviour::UpdateAlert>(this);
    _sign.emplace(Building, "icons/catalyst", Alive(this, [this] { Activate(); }));
    UpdateAlert();
}

void CatalystBehaviour::UpdateAlert() { _sign->Show(!FarmOnScreen().player.Service.AxelProducts.empty(), false); }

void CatalystBehaviour::Activate() {
    Deselect();
    Windows::CloseAll();
    OpenCatalyst(Building);
}
