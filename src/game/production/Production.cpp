#include "game/production/Production.h"

#include "game/core/Inventory.h"
#include "game/map/ActionPanel.h"
#include "game/map/MovedElement.h"
#include "game/production/PanelActions.h"
#include "game/ui/PanelSystem.h"

void StartProduction() {
    Inventory::Windows::LastCrop = OpenWarning;
    ActionPanel::Open = [](Building& building, std::string_view selected) {
        if (auto* panel = PanelSystem::Get<PanelActions>()) panel->Activate(building, selected);
    };
    MovedElement::HideActions = [] {
        if (PanelSystem::Has<PanelActions>()) PanelSystem::Get<PanelActions>()->ActionsHide();
    };
}
