#include "game/production/ActionPanelElement.h"

#include "game/production/APElements.h"
#include "game/ui/WindowClass.h"

void ActionPanelElement::DisableAll() {
    for (const auto& component : Host().Components())
        if (dynamic_cast<APElement*>(component.get())) component->SetEnabled(false);
}

void ActionPanelElement::Redraw() {
    if (!Host().ActiveSelf()) return;  // an entry without a product stays hidden
    for (const auto& component : Host().Components())
        if (auto* entry = dynamic_cast<APElement*>(component.get()); entry && entry->Enabled()) entry->Redraw();
}

template Component& AddNamed<ActionPanelElement>(Object&);
